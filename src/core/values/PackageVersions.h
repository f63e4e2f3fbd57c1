/*
 * Holds one version text per package as a compile-time constant, so a reader names the type, as in
 * SequenceVersion::Version, and needs no object. Static constexpr members are implicitly inline,
 * which lets several source files include them without a clash of definitions. The text doesn't
 * name its package; only the type around it does. The values are built into the code that uses
 * them, so a changed version takes effect there only after a rebuild.
 */
#pragma once

// The versions that the packages of the game tell of themselves.
namespace vantor {

struct AdsManagerVersion {
  // The label can hold hyphens of its own, so code that wants just the numbers has to cut at the
  // first hyphen, which gives 8.3.0 here.
  static constexpr const char* Version = "8.3.0-preview-ad-requirements.5";
};
struct AnalyticsBridgeAdjustVersion {
  static constexpr const char* Version = "7.0.1-preview-develop.2";
};
struct AnalyticsBridgeCrashlyticsVersion {
  static constexpr const char* Version = "3.2.7-preview-develop.3";
};
struct AnalyticsBridgeFirebaseVersion {
  static constexpr const char* Version = "5.2.0-preview-develop.3";
};
struct AnalyticsBridgeGameanalyticsVersion {
  static constexpr const char* Version = "5.3.1-preview-new-analytics.1";
};
struct AnalyticsCenterVersion {
  static constexpr const char* Version = "7.7.0-preview-expose-user-properties.2";
};
struct ApplovinmaxSdkbridgeVersion {
  static constexpr const char* Version = "8.8.0-preview-new-ads-service.1";
};
struct Arcade_game_analyticsVersion {
  // Without a hyphen the whole text is the number, so a search for one must allow for finding
  // none.
  static constexpr const char* Version = "1.0.8";
};
struct AttributionVersion {
  static constexpr const char* Version = "5.1.0-preview-earlyEvents.1";
};
struct Audio_serviceVersion {
  static constexpr const char* Version = "3.2.0-preview-succeed-if-disabled.2";
};
struct Batch_processorVersion {
  static constexpr const char* Version = "2.0.0";
};
struct BrevkitCoreVersion {
  // The parts have no fixed width, four digits here against one in 2.0.0 above, so they have to be
  // split at the dots.
  static constexpr const char* Version = "2025.4.0-preview-rc.18";
};
struct CameraserviceVersion {
  static constexpr const char* Version = "0.0.11-preview-develop.2";
};
struct Conversion_eventsVersion {
  static constexpr const char* Version = "3.3.0-preview-ads-events.2";
};
struct Crash_detectorVersion {
  // Game_timerVersion and Navigation_analyticsVersion hold the same text, so equal versions don't
  // mean the same package.
  static constexpr const char* Version = "1.0.4";
};
struct DatacacheLocalVersion {
  static constexpr const char* Version = "3.4.0-preview-online-longs.2";
};
struct DateUtilitiesVersion {
  // As text 3.11.0 sorts before 3.4.0, though 11 is the greater number. Putting versions in order
  // needs the parts compared as numbers.
  static constexpr const char* Version = "3.11.0-preview-cyclic-durations.2";
};
struct Debounced_processorVersion {
  static constexpr const char* Version = "1.1.9-preview-safe-cancel-to-extensions.1";
};
struct DeviceHardwareDetectorVersion {
  static constexpr const char* Version = "1.0.0-preview-utils-breakdown.1";
};
struct Exponential_backoffVersion {
  static constexpr const char* Version = "4.3.0-preview-cancellation-token.2";
};
struct ExtensionsVersion {
  static constexpr const char* Version = "4.4.0-preview-scroll-rect.8";
};
struct Firebase_initializerVersion {
  static constexpr const char* Version = "1.4.7-preview-develop.2";
};
struct Game_loadingVersion {
  static constexpr const char* Version = "4.3.2-preview-more-trackers.3";
};
struct Game_performance_trackerVersion {
  static constexpr const char* Version = "1.6.0-preview-develop.2";
};
struct Game_timerVersion {
  static constexpr const char* Version = "1.0.4";
};
struct GdprManagerVersion {
  static constexpr const char* Version = "8.8.1-preview-develop.1";
};
struct HapticfeedbackVersion {
  // Dots occur in the label too. Splitting the whole text at dots gives six pieces here, the third
  // being 0-preview-2025, so the label has to come off first.
  static constexpr const char* Version = "4.2.0-preview-2025.3.0.2";
};
struct IapManagerVersion {
  static constexpr const char* Version = "11.6.1";
};
struct Idfa_managerVersion {
  static constexpr const char* Version = "7.1.0";
};
struct IngameEditorVersion {
  static constexpr const char* Version = "2.11.0-preview-develop.2";
};
struct IsFirstSessionVersion {
  static constexpr const char* Version = "1.0.0-preview-first-implementation.2";
};
struct Kesh_crashlytics_bridgeVersion {
  static constexpr const char* Version = "1.0.1";
};
struct Kesh_tutorial_serviceVersion {
  // A separate type from Tutorial_serviceVersion with a version of its own, 2.3.2 here against
  // 2.0.0 there.
  static constexpr const char* Version = "2.3.2-preview-tag-mismatch.3";
};
struct Launch_heartbeat_trackerVersion {
  static constexpr const char* Version = "1.1.0-preview-develop.2";
};
struct LocalnotificationsVersion {
  // The number that ends the label can have two digits. 16 comes after 2, but as text it sorts
  // before it.
  static constexpr const char* Version = "7.2.0-preview-develop.16";
};
struct Main_thread_executorVersion {
  static constexpr const char* Version = "3.1.1";
};
struct Navigation_analyticsVersion {
  static constexpr const char* Version = "1.0.4";
};
struct PrivacyServiceVersion {
  static constexpr const char* Version = "1.4.7-preview-develop.1";
};
struct PromptVersion {
  static constexpr const char* Version = "0.1.0-preview-first-implementation.1";
};
struct RatingpopupVersion {
  static constexpr const char* Version = "5.2.0-preview-await-display.2";
};
struct ReflectionVersion {
  static constexpr const char* Version = "2.1.2";
};
struct ScenesVersion {
  static constexpr const char* Version = "1.1.0-preview-restart-command.3";
};
struct ScriptableObjectSingletonVersion {
  static constexpr const char* Version = "1.0.1-preview-core-brevkit-dependency.1";
};
struct SequenceVersion {
  // The same text as in DeviceHardwareDetectorVersion. Version is a pointer, so == between the two
  // compares addresses, and whether equal literals share one is up to the compiler. Comparing the
  // text takes a std::string_view or strcmp.
  static constexpr const char* Version = "1.0.0-preview-utils-breakdown.1";
};
struct Session_eventsVersion {
  static constexpr const char* Version = "1.0.0";
};
struct Session_trackerVersion {
  static constexpr const char* Version = "1.6.0-preview-requirements.2";
};
struct Tutorial_serviceVersion {
  static constexpr const char* Version = "2.0.0-preview-pointer-step-delay.7";
};
struct Tutorial_toolboxVersion {
  static constexpr const char* Version = "1.0.19";
};
struct Ui_serviceVersion {
  static constexpr const char* Version = "3.3.1-preview-generic-popup-data.4";
};
struct UiOptimizationsVersion {
  static constexpr const char* Version = "1.0.1";
};
struct UtilsToolsVersion {
  static constexpr const char* Version = "1.1.1";
};
struct ZeljsonVersion {
  static constexpr const char* Version = "1.2.0";
};
struct ZelalyticsProviderVersion {
  static constexpr const char* Version = "5.4.3-preview-pending-event.1";
};
struct ZelloggerVersion {
  static constexpr const char* Version = "3.8.0-preview-log-exception.2";
};
struct ZelsafeareaVersion {
  static constexpr const char* Version = "1.2.0-preview-utils-breakdown.1";
};

}  // namespace vantor
