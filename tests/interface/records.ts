/** Who a campaign, a help page or an event is for. */
const audience = `target workspaces_target workspaces_target_selected workspaces_total_readers
    levels_target levels_target_index levels_target_selected levels_total_users`

/**
 * What servers owe: each record with its members. `user:UserRef` is another record or a list of them, `user{id}` has just
 * these members, `post_reactions<id:…>` holds one for each id, and `rows<name:…>` one under each name. A plain member is
 * whole. One behind "+" is for servers that know ids of writes (server/README.md).
 */
export const records = {
  // People
  UserRef: `
    id first_name last_name full_name name image_profile_name image_profile image email company job phone_number
    user_achievement{achievement:Badge} employee{levels:Level}`,
  UserRecord: `
    id securedId username email first_name last_name full_name lang job company city phone_number phone_number_other
    mobile_phone_number birth_date image_profile_name image_profile playerId enabled disable_reason
    show_email_in_directory allow_sponsorship default_subscription_type activity_report_interval latest_version
    bottom_line_date{date} roles workspaces_rules:WorkspaceRule hasAccessReviews isTrackContrib isTrackAdmin
    isTrackModerator campaign_subscriptions{campaign_id type} campaign_restricted_targets campaign_restricted_workspaces
    campaign_restricted_user_organizational_units missions_manager_levels missions_manager_levels_ids
    restrictedLevelConfigs restricted_level_configs post_restricted_workspaces api_key user_achievement{id
    achievement:Badge} employee:Employee organizational_units:OrganizationalUnit user_informations{show}
    user_profile_contents{profile_content{id field_name type} value} notificationsData:Notification unread_notifications
    last_notification_id_viewed_from_panel unread_posts own_unread_posts unread_comments users_reported`,
  UserListPage: 'users:UserRecord letters{letter} letter paging:Paging levelConfigs:LevelConfig',
  Employee: `
    id user_id first_name last_name levels:Level job company city email show_email_in_directory phone_number
    phone_number_other mobile_phone_number image_profile_name image_name employee{levels:Level}
    user_profile_contents{profile_content{id field_name type} value}`,
  EmployeeV2: `
    key type id first_name last_name image_profile_name image_profile levels{id label style} fields{name label value}`,
  ProfileContent: 'id field_name type values value',
  ProfileField: 'id field_name type values order',
  // Settings
  ConfigFlag: 'name value',
  TextConfig: 'name value',
  PlatformLanguage: 'code name enabled',
  LanguagesWithConfigs: `
    enabled_languages:PlatformLanguage configs:ConfigFlag configsText:TextConfig configsEmployee configsSSO live_running
    app_urls{android ios}`,
  Paging: 'nb_pages total',
  // Data feeds
  TreeNode: `
    category:Category workspaces<id:TreeNode> workspace_data{workspace:Workspace folders unread_post total_posts
    total_comments total_likes total_reactions} is_writable total_posts_since_30_days total_posts_since_90_days`,
  Category: `
    id position order total_unread_category name icon_color description parent:Category archived_at categories_id`,
  Workspace: `
    id position reader writer owner_id rewards default_view_status auto_delete_posts_day_number name icon_name
    icon_color custom_reward_label custom_post_action_label custom_filter_action_label custom_pdf_export_filename
    description writer_description category:Category owner:UserRef workspace_form:WorkspaceForm
    post_status:WorkspacePostStatus reactions:WorkspaceReaction tracks:PublicationTrack slots:PublicationSlot
    folders:Folder archived_at subscription_management_read_by_user_ous:OrganizationalUnit
    subscription_management_write_by_user_ous:OrganizationalUnit
    subscription_management_half_read_by_user_ous:OrganizationalUnit recruiting_campaign_matching has_owner hidden
    is_secret no_index readable_by_default readable_by_default_for_internals readable_by_default_for_externals
    writable_by_default writable_by_default_for_internals writable_by_default_for_externals
    subscription_management_read_by_user subscription_management_write_by_user silent_mode force_silent_mode
    is_user_in_ous_for_read_management is_user_in_ous_for_write_management is_user_in_ous_for_half_read_management
    subscribers_manageable_by_admins user_is_subscribed subscription_less is_subscription_less_required
    post_must_be_reviewed allow_user_to_edit_after_moderation send_email_to_workspace_admins_post_moderate
    post_must_be_in_folder only_owner_folder_create post_can_be_backdated post_can_be_postdated post_can_be_outdated
    post_can_be_planned_deleted post_can_have_event allow_important_post allow_feedback has_post_preview
    sensitive_documents allow_display_attachment_in_stacked_view allow_display_attachment_full_width allow_force_push
    allow_force_email_push allow_force_email_push_stacked force_push_when_new_post force_email_push_mentions_follow_up
    send_email not_editable allow_writer_to_edit_all_posts allow_workspace_admin_to_edit_all_posts
    no_author_change_on_post_edit can_writer_change_status only_writer_can_comment disable_attachments_in_comments
    disable_update_date_on_comment disable_update_date_on_status mute_status auto_delete_posts has_for_actions
    allow_to_use_in_recruiting_campaign posts_pdf everyone_can_export writers_can_export disable_dl_all_attachments
    has_calendar_view has_default_calendar_view has_table_view has_default_table_view has_tile_view
    has_default_tile_view hide_folder_mode calendar_sort_field calendar_end_field calendar_title_field
    calendar_displayed_days has_calendar_background_color_as_status table_configs{type name inputType} tile_view_inputs
    tile_view_disabled_inputs tile_view_default_period tile_view_default_sorting tile_pagination display_title_in_tiles
    input_title_tile{id} has_background_color_as_status`,
  WorkspaceRule: 'id workspace_id is_readable is_half_readable is_writable is_admin workspace:Workspace',
  WorkspacePostStatus: `
    id points order tile_order label action_label color default with_count final has_points workspace{id} user:UserRef`,
  WorkspaceReaction: 'id order name icon color workspace{id} deleted_at enabled',
  QuerySubscriptionRule: 'id query{field value} post_statuses:WorkspacePostStatus users push_type',
  WorkspaceForm: 'id name security_level workspace_form_inputs:WorkspaceFormInput push email_push workspaces:Workspace',
  WorkspaceFormInput: `
    id order type label label_render explanation default require hidden hidden_for_admin values qualifications
    extensions has_dynamic_values has_limited_values_count limited_values_count has_qualified_values
    has_limited_character_count limited_character_count has_read_more photo_grid limit_extensions opportunity_mode
    recruiting_mode duplicate duplicate_days has_condition value_condition input_condition{id type values}
    level_config{id}`,
  Folder: 'id workspace_id name description folders:Folder parent',
  // Posts
  FeedItem: 'post:Post alreadyLiked download post_consultations tags_id',
  Post: `
    id security_level confirmed_post_consultations content resume last_update_reason image_resume created_at edited_at
    updated_at postdated_at outdated_at planned_deleted_at drafted_at deleted_at expired_at reviewed_at
    reviewer{full_name} waiting_for_review push_at_publish email_push_at_publish suggest displayFull locked important
    is_campaign user_is_subscribed has_feedback has_feedback_action has_feedback_rating feedback_action_text
    feedback_reaction_text display_attachment_in_stacked_view display_attachment_full_width workspace:Workspace
    folder:Folder user:UserRef workspace_form_input_values:WorkspaceFormInputValue slot:PublicationSlot
    attachments:FileAttachment stacked_attachment:FileAttachment shared_resources:SharedResource
    stacked_shared_resource:SharedResource link:Link event:PostEvent blog_article:BlogArticle campaign:Campaign
    one_mission:Mission likes:UserLike likers post_reactions<id:{count data:UserPostReaction}>
    post_reaction_current_user:UserPostReaction react_people comments:Comment reports:Report targetUsers{id name}
    post_status:WorkspacePostStatus post_consultation_history:PostConsultationHistory`,
  WorkspaceFormInputValue: `
    id order workspace_form_input:WorkspaceFormInput text qualification address number latitude longitude date
    recipients{id name} attachment:FileAttachment attachments:FileAttachment`,
  PostEvent: 'title organizer comment dateStart dateEnd',
  Report: 'id user:UserRef',
  PostSuggestion: `
    post{id suggest created_at updated_at deleted_at expired_at workspace{name icon_name icon_color owner:UserRef}}`,
  PostConsultationHistory: 'confirmed feedback_confirmed confirmed_at feedback_rating post:Post',
  FileAttachment: `
    id name custom_name type hard_name poster created_at read_only thumbnail full_width
    campaign_mission_submit{level{name} user{first_name last_name}} video{state streaming_playlists{files{id fileUrl
    resolution}}}`,
  Link: 'id url type provider title description picture_url code pictures_url attachmentId',
  DocumentItem: 'type attachment:FileAttachment link:Link post:Post',
  Comment: `
    id content user:UserRef created_at updated_at likes:UserLike likers alreadyLiked sticky waiting_for_review
    reports:Report attachments:FileAttachment link:Link post_status:WorkspacePostStatus post:Post campaign:Campaign`,
  UserLike: 'id user:UserRef',
  LikerEntry: 'firstName lastName imageProfileName',
  UserPostReaction: 'id reaction:WorkspaceReaction user:UserRef',
  ReactorEntry: 'rId name color icon firstName lastName imageProfileName',
  Tag: 'id name color admin isEssential isPostsStacked isWeeklyListing user{id} tagUsers{id email}',
  AdminTag: `
    id name color admin isEssential isPostsStacked isWeeklyListing description position organizationalUnits
    adminOrganizationalUnits:OrganizationalUnit tagUsers{id email}`,
  TableFilterEntry: 'key value startDate endDate toggle min max',
  TileFilters: `
    postStatuses{id label color tile_order} defaultPeriod inputs{id label label_render values unfolded_filter}`,
  TilePost: `
    id likesCount commentsCount viewsCount color statusLabel userLikedThePost attachments:FileAttachment inputs
    inputTitle{text} textInputs{text} post_reactions<id:{count}>`,
  // Notifications
  Notification: `
    id type title subtitle image read created workspaceId workspaceName workspaceColor categoryId postId channelId
    campaignId campaignType campaignComment activity{id rating user{firstName lastName}} submitId user isAssistant
    post_suggest_id sharedDocumentCategoryId sharedDocumentArticleId commentReviewId postReviewId levelId slotId week
    trackId year blogArticleId slug articleType sponsorshipClientLeadId icon shape color name description`,
  // Chat
  ChatChannel: 'id unread name cover pinned is_muted mute_until_at users:UserRef last_message:ChatMessage',
  ChatMessage: `
    id channel{id} user:UserRef content attachment:FileAttachment link:Link answer:ChatMessage from:ChatMessage
    reactions{message_id user:UserRef emoji} created_at deleted_at`,
  // Widgets
  WidgetConfig: `
    id position order type name fields styling organizational_units excluded_organizational_units extra_data
    navbar_config:SpringboardConfig`,
  SpringboardConfig: 'position styling',
  WidgetHistoryStats: 'uniqueCount1 uniqueCount7 uniqueCount30 totalCount1 totalCount7 totalCount30',
  // Campaigns
  Campaign: `
    id status reward rewards total_rewards type title reward_message notificationText text created_at startDate endDate
    owner{id first_name last_name email} assistants:UserRef show_assistants is_assistant push push_at_launch pushed
    canParticipate user_already_answered image:FileAttachment documents:FileAttachment link:Link brand:Brand
    rule{description} ${audience} user_organizational_units_target user_organizational_units_target_selected
    likes:UserLike alreadyLiked likers comments:Comment user_link share_link submits applications participants sharers
    total_clicks total_direct_cooptation direct_cooptations_count total_share_rewards total_unique_answers
    total_answers_correct total_answers_incorrect questions:CampaignQuestion form:CampaignFormInput opportunity
    email_opportunity has_coupon opportunity_button_label email_subject email_message emails_cc emails_bcc
    email_attachments:FileAttachment coupon_id max_coupons user_emails reward_by_opportunity rgpdConfig{mention_coopt}
    networks{name shares views url_share} social_medias:FileAttachment social_title social_text catchy_social_text
    show_author challengeLimit share_limit users:PodiumEntry totalUserClicks totalPodiumClicks contract jobDescription
    location isRemote experience salary isVariable jobBenefits jobIssues jobSkills coworkerName coworkerDescription
    coworkerValues coworkerPicture:FileAttachment resume_required follow_up_candidate_if_no_resume
    useDataFeedForInternal workspace_for_internal:Workspace zones_list custom_inputs reward_share social_network_reward
    is_event anonymous allow_to_edit_answers live_feedback allow_export_zip participation_code export_zip_name
    submits_count steps:MissionStep closingDate autoValidationOnceRealizationDone autoValidationAfterExpiredDate
    levelsWritten`,
  CampaignQuestion: `
    +id title answers{+id title attachment:FileAttachment document:FileAttachment min max explanations} correct explanation
    type{type label} otherIndex is_range points required conditional conditionQuestionIndex conditionValueIndex
    extensions selectedExtensions duration index timer answer files otherIndexValue`,
  CampaignFormInput: '+id label type{type label} options value',
  PodiumEntry: 'id first_name last_name image_name job sumClicks networks{name clicks} reward',
  UserReward: 'reward',
  CampaignActivity: `
    id type is_read light created_at campaign{id type title reward has_coupon} comments:Comment title submits_count
    total_rewards last_submit_date first_submit_id name description color icon shape points submit{user:UserRef
    hasAuthorization first_name last_name email answers rating from_social user_reward:UserReward rewards networks{name
    clicks} reward_by_opportunity show_comment created_at row{id status created_at user:UserRef first_name last_name
    relationship email linked_in phone region city jobs zone custom_inputs{label value} attachments:FileAttachment
    attachment:FileAttachment}}`,
  LiveQuestionResults: 'total_answers answers total_words',
  SurveyQuestionStats: 'title type{type} answers{title total_checked total} max_checked average',
  Badge: `
    id position target points user_achievement_id category name description color icon shape condition progress
    routes_name unlockable enabled unlocked progress_result{result count total}`,
  BadgeCategory: 'id name position achievements:Badge',
  UserPosition: 'main{rank clicks total} product{rank} social{rank} recruiting{rank} survey{rank}',
  RankingEntry: 'user:UserRef rank clicks points',
  TopAmbassadorTarget: 'id name workspace_ids',
  SuggestedAmbassador: 'user:UserRef score details{criterion value}',
  // Missions and slots
  Mission: `
    id title text documents:FileAttachment steps:MissionStep submit_level{id name} comments:Comment last_history{status}
    end_at closed_at`,
  MissionStep: `
    id title description answers{title} attachments:FileAttachment attachment:FileAttachment file:FileAttachment
    canAddFileToStep mandatoryFile allowCommentSystem selectedExtensions answer answer_files comment comments:Comment
    user:UserRef last_history{status}`,
  MissionRealization: 'missionId levelId title name status',
  ReviewerStatistics: `
    count_reviewed_realizations count_waiting_for_review_realizations realizations_counts_filtered_by_mission`,
  StoreStatistics: `
    level_id level_name start_date end_date total_missions participation_percent validation_percent sent_average
    compliance_forms_count compliance_forms_ok_count compliance_forms_percent`,
  StoreActivityItem: 'id type created_at status owner campaign_mission_id campaign_mission_title level_id',
  PhotoLibraryItem: 'attachment:FileAttachment mission_name step{title}',
  PublicationTrack: `
    id weeksInAdvance slotDeadline name color description workspaces{id name icon_color} tag:Tag isAutoBooking
    hideTokens onlyAdminsHandleTrack displayHourEmailPush trackAdmins:UserRef trackWorkspaceAdmins:UserRef`,
  SlotSchedule: 'id startHour endHour startMinute endMinute startDay endDay track{id}',
  PublicationSlot: `
    id track:PublicationTrack startsAt endsAt deadline status user:UserRef title description token post:Post tags
    comments:Comment`,
  // Articles, help pages and resources
  BlogArticle: `
    id readCount connectedReadCount anonymousReadCount type status published_at programmed_at isFrontPage isPublic
    show_navigation is_postdated category:BlogCategory organizationalUnits contents:BlogArticleContent
    attachment:FileAttachment gallery_attachments:FileAttachment user:UserRef likes:UserLike comments:Comment`,
  BlogArticlePage: 'articles:BlogArticle totalPage totalItems',
  BlogArticleContent: `
    locale title slug excerpt content timeToRead thumbnail:FileAttachment backgroundFrontPage:FileAttachment
    attachments:FileAttachment pdfs:FileAttachment`,
  BlogCategory: 'id position name parent:BlogCategory color organizationalUnits',
  HelpdeskArticle: `
    id position homescreen_position category:HelpdeskCategory contents ${audience} is_homescreen
    isFirstConnectionHomescreen visibility startsAt endsAt helpdeskArticleRead`,
  HelpdeskCategory: 'id position name parent:HelpdeskCategory',
  ResourceCategory: `
    id position children_number name description icon organizational_units_names media:FileAttachment
    parent:ResourceCategory children:ResourceCategory articles:ResourceArticle contact:UserRef owner
    organizational_units shared_document_category_admins_users:UserRef latest_resources:SharedResource is_for_palvoren
    current_user_is_category_admin simple_data`,
  ResourceArticle: `
    id position resources_count title organizational_units_names resource_order content category:ResourceCategory
    contact:UserRef owners:UserRef media:FileAttachment organizational_units resources:SharedResource is_owner
    simple_data`,
  SharedResource: `
    id position security_level article_id category_id count type label link organizational_units_names
    attachment:FileAttachment action{workspace category} organizational_units created_at updated_at`,
  // Organisation
  Level: 'id name index users',
  LevelConfig: 'id index name show_in_directory show_in_metrics',
  LevelStatsRow: 'id name index levelConfigName usersCount rulesCount createdAt',
  LevelRight: `
    id name enable levels level_right_workspaces{workspace{id name} is_readable is_half_readable is_writable is_admin}
    total_employees_affected{total} level_employees_count{id total}`,
  OrganizationalUnit: `
    id position name staff_count entity for_externals targetable readable_workspaces_target writable_workspaces_target
    levels_target excluded_emails manualUserEmails`,
  GroupConfig: `
    id name description level_index excluded_level_values admin_level_index admin_level_values total_groups`,
  DirectoryConfig: `
    id name enabled restrictedOrganizationalUnits directoryLevelConfigs{id level:Level directoryLabel directoryColor
    directoryBorderColor directoryBackgroundColor directoryPosition edit} displayConfigs{type name label id index}`,
  // Figures
  MetricsData: `
    exploitation{total_unique_connections utilisation_rate_current_period sockets_data{connections{total_connections
    desktop_connections mobile_connections} brut_connections{total_connections desktop_connections mobile_connections}
    average_socket_duration}} activation{total_users total_activations activation_rate activations_for_period}
    activity{total_posts total_likes total_comments} business_day_ratio retention_rate`,
  LevelMetrics: `
    id name averageUniqueConnections7j averageUniqueConnections30j averageUtilisationRate7j averageUtilisationRate30j
    deltaTotalActivations activation_rate averageRetentionRate7j averageRetentionRate30j total_employees`,
  LevelDay: `
    createdAt uniqueConnections lastPastWeekConnections lastPastMonthConnections employeeWithUserCount
    employeeWithoutUserCount utilisationRates lastPassWeekBusinessDaysRatio lastMonthBusinessDaysRatio
    lastPassWeekBusinessDaysRatioWithSaturday lastMonthBusinessDaysRatioWithSaturday sharedTagsPastWeekViews
    sharedTagsPastMonthViews`,
  CategoryMetrics: `
    category{name numberPosts numberLikes likesAverage numberComments commentsAverage reach strictReach}
    workspaces<name:{name color numberPosts numberLikes likesAverage numberComments commentsAverage consultationsAverage
    numberFollowers postStrictConsultationsByWorkspace reach strictReach}>`,
  TagMetrics: 'id name numberPosts numberLikes likesAverage numberComments commentsAverage reach strictReach',
  UsersRankingRow: `
    id first_name last_name image_name city job first_connection total_points social_total_points social_total_shares
    social_total_clicks social_more_details recruiting_total_points recruiting_total_applications
    recruiting_total_successful_cooptions recruiting_social_total_shares recruiting_social_total_clicks
    recruiting_social_total_points_shares product_total_points product_total_opportunities survey_total_points
    survey_total_participations posts_points sponsorship_count sponsorship_points post_status_total_points other_points
    is_active total_connection total_posts total_comments total_likes`,
  // Recommended clients
  SponsorshipProgram: `
    id position label label_public email_from_name sms_content email_content icon{name value} options{agency vumo
    other_agency} enabled is_acceptation_implicit acceptation_delay program_file{custom_name hard_name} template`,
  SponsoredClient: `
    id status error sponsor_gender sponsor_firstname sponsor_lastname sponsored_gender sponsored_firstname
    sponsored_lastname sponsored_phone sponsored_email has_accepted_implicitly owner:UserRef owner_lastname
    owner_firstname owner_agency delete_link sponsorship_client_program:SponsorshipProgram`,
  SponsorshipLead: `
    id status owner:UserRef is_read created_at re_contact_at notes{content created_at owner:UserRef}
    sponsorship_client:SponsoredClient`,
  SponsorshipStats: `
    new in_progress lost won sponsorship_client_count sponsorship_client_to_be_send_count
    sponsorship_client_in_progress_count sponsorship_client_rejected_count sponsorship_client_expired_count`,
  SponsorshipMetricsRow: `
    name levelId numberLeads programs numberLeadsOpen programsOpened numberLeadsAccepted programsAccepted leadNew
    leadProgramsNew leadInProgress leadProgramsInProgress leadNeedsNews leadProgramsNeedsNews leadLost leadProgramsLost
    leadWon leadProgramsWon`,
  // Administration
  EmployeeImportConfig: 'id name type connexion_type label_connexion_button configs custom_values',
  Trigger: `
    id name enabled tags:AdminTag categories{id name} workspaces{id name} folders{id name} triggerWorkspaceInputs{id
    workspaceFormInputValue workspaceFormInput{id label workspaceForm{id name}}}`,
  RgpdCampaignConfig: `
    campaignType type active retentionDelay text accept_label decline_label mention_email mention_candidate
    mention_coopt mention_share intro_text website`,
  PdfExportConfig: 'id type workspaces_target workspace:Workspace user:UserRef',
  Brand: 'id name industry workforce description default color career_website logo:FileAttachment',
  HomepageTip: 'id description color',
  HomepageEvent: `
    id name description geolocation date color ${audience}`,
}
