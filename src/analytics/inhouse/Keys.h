/*
 * Gives the names under which values are published, and lists those that LimitCount in
 * ZelalyticsController.cpp passes over when it removes surplus attributes. Protection goes by
 * spelling alone, since the list is compared with the attributes' keys as text.
 */
#pragma once

#include <string_view>

namespace vantor {

// The names of what is published.
struct Keys {
  // TRIMMED_ATTRIBUTES is added by LimitLengths once the number of attributes has been limited.
  // Its value joins the keys of the shortened ones with semicolons, as in "long;more".
  static constexpr std::string_view EVENT_NAME = "name", EVENT_VALUE = "value", PLATFORM = "platform",
                                    INTERNET_STATUS = "internet_status", BREVKIT_VERSION = "brevkit_version", ID = "id",
                                    APP_SLUG = "app_slug", SESSION_ID = "session_id", SESSION_NUMBER = "session_number",
                                    USER_ID = "user_id", DATE = "date", APP_VERSION = "app_version",
                                    APP_BUILD = "app_build", DEVICE_MODEL = "device_model",
                                    DEVICE_MEMORY_MB = "device_memory_mb", OS_VERSION = "os_version",
                                    INSTALLER_NAME = "installer_name", INSTALL_MODE = "install_mode",
                                    INSTALL_DATE = "install_date", INSTALL_VERSION = "install_version",
                                    CURRENT_VERSION = "current_version", IS_ZELKORER = "is_zelkorer",
                                    SYSTEM_SESSION_ID = "system_session_id", IS_FRESH_INSTALL = "is_fresh_install",
                                    SYSTEM_DEVICE_ID = "system_device_id", TRIMMED_ATTRIBUTES = "trimmed_attributes";

  // Attributes that stay when there are too many.
  static constexpr std::string_view ProtectedEventParameters[] = {
      ID, EVENT_NAME, EVENT_VALUE, APP_SLUG, PLATFORM, SESSION_ID, SESSION_NUMBER, USER_ID, DATE, INSTALL_DATE};
};

}  // namespace vantor
