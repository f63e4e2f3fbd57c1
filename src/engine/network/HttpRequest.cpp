/*
 * Carries one request from its caller to HttpTransfers and back. The constructor refuses what
 * isn't an http or https address; Send moves body and headers into a shared HttpTransfer, waits
 * for its done and takes over the answer. Release and the time-out meet in Abort, which writes the
 * answer itself. The outcome settled first stays, because Abort does nothing afterwards and Send
 * drops the answer of an aborted transfer.
 */
#include "engine/network/HttpRequest.h"

#include <strings.h>

#include "engine/base/App.h"
#include "engine/base/Waits.h"
#include "engine/network/HttpTransfers.h"

namespace engine {

namespace {

// The address as it is sent: with what it may not contain encoded.
std::string Parsed(std::string_view address) {
  const std::unique_ptr<CURLU, decltype(&curl_url_cleanup)> url(curl_url(), curl_url_cleanup);
  const std::string text(address);
  char *scheme = nullptr, *whole = nullptr;
  // c_str ends at the first zero byte, so an address with one inside is refused instead of being
  // cut short.
  if (text.size() == address.size() && text.find('\0') == text.npos &&
      curl_url_set(url.get(), CURLUPART_URL, text.c_str(), CURLU_URLENCODE) == CURLUE_OK) {
    curl_url_get(url.get(), CURLUPART_SCHEME, &scheme, 0);
    curl_url_get(url.get(), CURLUPART_URL, &whole, 0);
  }
  const std::string_view kind = scheme != nullptr ? scheme : "";
  const std::string result = whole != nullptr && (kind == "http" || kind == "https") ? whole : "";
  curl_free(scheme);
  curl_free(whole);
  if (result.empty()) throw ArgumentError("Not an address of a web server: \"" + text + "\"", "address");
  return result;
}

}  // namespace

bool HeaderLess::operator()(std::string_view a, std::string_view b) const noexcept {
  // Accept and Accept-Encoding agree in their first 6 characters, so the shorter name comes first.
  const int order = strncasecmp(a.data(), b.data(), std::min(a.size(), b.size()));
  return order != 0 ? order < 0 : a.size() < b.size();
}

HttpRequest::HttpRequest(HttpMethod method, std::string_view address) : _method(method), _address(Parsed(address)) {}

void HttpRequest::SetHeader(std::string name, std::string value) {
  // The length is given because the text would otherwise end before the zero byte, with 2
  // characters instead of 3.
  constexpr std::string_view kBreaks("\r\n\0", 3);
  if (name.empty() || name.find_first_of(kBreaks) != name.npos || value.find_first_of(kBreaks) != value.npos) {
    throw ArgumentError("Not a header: \"" + name + "\"", "name");
  }
  _headers[std::move(name)] = std::move(value);
}

Task<> HttpRequest::Send() {
  if (_transfer) throw InvalidOperationError("The request was sent already.");
  if (_answer.result != HttpResult::InProgress) co_return;  // released before
  _transfer = std::make_shared<HttpTransfer>(_method, _address, std::move(_body), std::move(_headers));
  const auto transfer = _transfer;
  App::Current().Static<HttpTransfers>().Start(transfer);
  const Task<> answered = transfer->done.GetTask();
  if (_timeout > 0) {
    const CancellationTokenSource timer;
    // The index 1 stands for the delay, the second of the two tasks.
    const bool isLate = co_await WhenAny({answered, Delay(_timeout, timer.Token())}) == 1;
    timer.Cancel();
    if (isLate) Abort("request timeout");
  }
  co_await answered;
  if (!transfer->isAborted) _answer = std::move(transfer->answer);
}

void HttpRequest::Release() { Abort("Request aborted"); }

void HttpRequest::Abort(const char* reason) {
  if (_answer.result != HttpResult::InProgress) return;
  // Written before done is completed: the waiting Send may resume within TrySetResult and must
  // find the request settled.
  _answer.result = HttpResult::ConnectionError;
  _answer.error = reason;
  if (!_transfer) return;
  App::Current().Static<HttpTransfers>().Abort(*_transfer);
  _transfer->done.TrySetResult();
}

uint64_t HttpRequest::DownloadedBytes() const noexcept { return _transfer ? _transfer->downloaded.load() : 0; }

}  // namespace engine
