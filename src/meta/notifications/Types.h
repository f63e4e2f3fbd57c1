#pragma once

namespace vantor {

void RegisterMetaNotificationsTypes();

}  // namespace vantor
