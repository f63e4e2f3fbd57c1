#pragma once

#include <string>
#include <string_view>

namespace vantor {

class RequestEntries;

// How the servers want names and values in addresses and bodies. All bytes but letters, digits and a few marks are
// written as "%" and two hexadecimal digits.
std::string FormEncoded(const RequestEntries& entries);   // as all browsers do
std::string QueryEncoded(const RequestEntries& entries);  // names as they are; a blank is "+"
std::string PairsEncoded(const RequestEntries& entries);  // a blank is "%20"

// For the log: what stands behind a name with "token" in it is replaced, also in JSON that is damaged.
std::string WithoutTokens(std::string_view text);

}  // namespace vantor
