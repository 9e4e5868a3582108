/** The colours that administrators can choose for statuses, reactions and badges. */
export const colors = ['#66B5F8', '#6979F8', '#206156', '#00C48C', '#FDE61A', '#EF8338', '#F94B36', '#F46453']

/** Those that everybody can choose for tags, and administrators for much else. */
export const tagColors = [
  ...['#30CCD6', '#FE6D03', '#FCBD1B', '#6C6C6F', '#FF25CF', '#4930FF'],
  ...['#30D38F', '#E084F1', '#28A0E3', '#F1E704', '#F6513B'],
]

/** The tag colours that widgets offer. */
export const widgetTagColors = tagColors.filter((color) => color !== '#E084F1')
