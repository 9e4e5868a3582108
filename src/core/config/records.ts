/** The build as an application in the phones' stores. */
interface PhoneApplication {
  application_id: string
  /** Its icon, which its first screen shows as well, where it isn't that of the pages. */
  icon_url?: string
  /** Who signs it: then phones open the platform's addresses in it. */
  apple_team?: string
  /** SHA-256 fingerprints. */
  android_certificates?: string[]
}

/** A customer's extranet. The client signs its address for the person, with a key that both know. */
export interface Extranet {
  /** The type of the shortcuts that lead there, and how the editor names it. */
  shortcut_type: string
  label: string
  host: string
  /** 16 hexadecimal characters. */
  key: string
  digest: 'SHA-1' | 'SHA-256' | 'SHA-384' | 'SHA-512'
}

/** The points that new campaigns of one kind begin with. */
interface DefaultRewards {
  reward?: number
  reward_message?: string
  reward_by_opportunity?: number
  /** Managers can't change them. */
  force_default_values?: boolean
}

/** What distinguishes one customer's build from another. Each file in config/ holds such a record. */
export interface BuildConfig {
  title: string
  brand: string
  language: string
  theme_color: string
  logo_url: string
  logo_login_url: string
  homeStateName?: string
  loginStateName: string
  serverUrl: string
  staticUrl?: string
  socketUrl?: string
  /** The client talks to the server that it came from. */
  dynamic_url?: boolean
  favicon?: string
  /** What phones show on their home screens: a square PNG of at least 1024 × 1024 pixels below public/. */
  icon_url?: string
  /** The same one with 192 × 192 pixels: browsers load the smallest that is large enough, at every start. */
  small_icon_url?: string
  /** What an iPhone shows until the page has started. */
  splash_url?: string
  frontUrl?: string
  appSchema?: string
  /** Words joined by "-" that name the build; `Config.isApp` searches it. */
  appCode: string
  /** Every host below this domain counts as internal. */
  trustedLinkDomain: string
  phone?: PhoneApplication
  instance_url?: string
  who_are_we_url?: string
  default_who_are_we_url?: string
  terms_url?: string
  recovery_url?: string
  oneSignal?: { app_id: string }
  onesignal_script_url?: string
  maps_key?: string
  matomo_site_id?: string | number
  matomo_url?: string
  restrictedExternalDependencies?: string[]
  /** By the code of a build: the kinds of campaigns that it doesn't offer. */
  campaign_types_hidden_for?: Partial<Record<string, string[]>>
  links?: Record<string, string>[]
  pushed_campaign_positions?: number[]
  quill_colors?: string[]
  /** Additional questions of the form for referring a candidate. */
  qv_recruiting_custom_inputs?: { label: string }[]
  custom_blog_article_colors?: string[]
  minimum_password_characters?: number
  minimum_password_level?: number
  first_login_view?: string
  employee_account_type?: string
  email_validation_needed?: boolean
  allow_create_account?: boolean
  hide_registration_tab?: boolean
  is_closed_for_external?: boolean
  additional_access_for_internal?: boolean
  maximum_connection_attempts?: number
  login_url?: string
  /** The customer's own extranet. Without it, nobody is offered shortcuts of its type. */
  extranet?: Extranet
  enable_touch_or_face_id?: boolean
  domain_not_allow_to_use_forgot_password?: string[]
  window_title?: string
  logo_strip?: string
  logo_strip_needed?: boolean
  logo_strip_needed_login?: boolean
  blog_title?: string
  blog_logo_url?: string
  long_blog_logo_url?: string
  catch_phrase_1?: string
  catch_phrase_2?: string
  authorize_orientation_rotation?: boolean
  has_homepage?: boolean
  hide_ranking?: boolean
  timezone?: string
  app_down_date?: string
  excludedExtensions?: string[]
  /** Files that people can send here beside the usual ones. */
  addedExtensions?: string[]
  /** An online viewer that fetches and shows documents; without it, the browser shows what it can. */
  documentViewerUrl?: string
  max_people_limit?: number
  facebookCostPerClick?: number
  linkedInCostPerClick?: number
  twitterCostPerClick?: number
  otherCostPerClick?: number
  allow_files_in_channels?: boolean
  allow_export_qv?: boolean
  /** From the campaigns, a menu leads to the badges that people earn with them. */
  QV_mode?: boolean
  /** The points that new campaigns begin with, by kind. */
  rewards_management?: Record<string, DefaultRewards | undefined>
  disable_comments_on_campaign?: boolean
  meilisearch_default_period?: number
  bypass_sso_registration?: boolean
  hide_job?: boolean
  hide_city?: boolean
  hide_company?: boolean
  hide_email?: boolean
  hide_phone?: boolean
  hide_phone_number?: boolean
  [key: string]: unknown
}

/** The build's record with what was computed at start-up and what the server's settings added since. */
export interface PlatformConfig extends BuildConfig {
  origin: string
  hostnames: string[]
  apiUrl: string
  staticUrl: string
  socket: { server: string; path: string }
  appSchema: string
  isPhoneShell: boolean
  isMsie: false
  isSafari: boolean
  isMobileOS: boolean
  browserVersion?: string
  isIOS13OrOlder: boolean
  maxPeopleLimit: number
  facebookCostPerClick: number
  linkedInCostPerClick: number
  twitterCostPerClick: number
  otherCostPerClick: number
  hasHomepage: boolean
  hide_ranking: boolean
  allow_create_account: boolean
  IS_V5: true
  IS_APP: true

  // Text settings of the platform
  max_connexion_attempts?: number
  post_limit_in_feed?: number
  stacked_view_preview_max_lines?: number
  max_bottom_line_days?: number
  download_secure_prompt_alert?: string
  download_secure_prompt_tracking?: string
  forbidden_words_for_externals?: string
  homescreen_confirmation_button_text?: string
  password_min_length?: number
  password_uppercase_min_length?: number
  password_lowercase_min_length?: number
  password_digit_min_length?: number
  password_special_char_min_length?: number

  // Single sign-on
  sso_mobile_login_page?: string
  sso_mobile_android_login_page?: string
  ssoNotInApp?: boolean
  mobile_sso_client_id?: string
  mobile_sso_redirect_uri?: string
}

/** The account types offered at registration, by their button's text; an empty list for none. */
export type EmployeeConfigs = Record<string, string> | []
