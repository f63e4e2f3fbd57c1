#pragma once

#include "framework/time/TimeServiceHelper.h"

// Countdowns in labels that are refreshed all the time. A label is anything that has SetText.
namespace vantor {

// The prefix and the countdown, in a text that all of them share.
const std::string& FormattedTimeShort(int timeSeconds, std::string_view timePrefix, std::string_view separationToken,
                                      bool zeroLeftPadding);
const std::string& FormattedTime(int timeSeconds, std::string_view timePrefix, const TimeTokens& tokens,
                                 bool zeroLeftPadding);

template <class Label>
void SetFormattedTimeShortAsText(Label& label, int timeSeconds, std::string_view timePrefix = {},
                                 std::string_view separationToken = ":", bool zeroLeftPadding = false) {
  label.SetText(FormattedTimeShort(timeSeconds, timePrefix, separationToken, zeroLeftPadding));
}
template <class Label>
void SetFormattedTimeAsText(Label& label, int timeSeconds, std::string_view timePrefix = {},
                            const TimeTokens& tokens = {}, bool zeroLeftPadding = false) {
  label.SetText(FormattedTime(timeSeconds, timePrefix, tokens, zeroLeftPadding));
}

}  // namespace vantor
