#pragma once

#include <string_view>

// The names of parameters that events have by themselves.
namespace vantor {

struct EventParametersKeys {
  static constexpr std::string_view EVENT_OCC = "occurence", ID = "id", IS_ZELKORER = "is_zelkorer",
                                    SYSTEM_SESSION_ID = "system_session_id", IS_FRESH_INSTALL = "is_fresh_install",
                                    IS_EARLY_EVENT = "is_early_event", PROD_ID = "product_id",
                                    CURR_CODE = "currency_code", QTY = "quantity", U_PRICE = "unit_price",
                                    FUNNEL_ID = "funnel_id";

  // Those that providers treat in a way of their own.
  static constexpr std::string_view EventReservedKeys[] = {EVENT_OCC};
  static constexpr std::string_view IapEventReservedKeys[] = {PROD_ID, CURR_CODE, QTY, U_PRICE, FUNNEL_ID};
};

}  // namespace vantor
