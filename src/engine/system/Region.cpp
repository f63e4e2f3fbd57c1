/*
 * Reads the decimal point and the currency code from the environment's locale, and leaves the
 * defaults when that can't be opened.
 */
#include "engine/system/Region.h"

#include <langinfo.h>
#include <locale.h>

#include "engine/base/App.h"

namespace engine {

Region& Region::Current() { return App::Current().Static<Region>(); }

Region::Region() {
  const locale_t own = newlocale(LC_NUMERIC_MASK | LC_MONETARY_MASK, "", nullptr);
  if (own == nullptr) return;
  // Only the first byte is taken; an empty text leaves the '.'.
  if (const char point = *nl_langinfo_l(RADIXCHAR, own)) decimalPoint = point;
  currency = std::string(nl_langinfo_l(INT_CURR_SYMBOL, own)).substr(0, 3);  // a blank follows
  freelocale(own);
}

}  // namespace engine
