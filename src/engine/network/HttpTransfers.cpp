/*
 * Runs all requests on one thread with a libcurl multi handle. Start puts a transfer into _added
 * under the mutex and wakes the thread, whose Loop begins it, drops aborted ones, lets libcurl
 * move the data and finishes what is done. TakeBody and TakeHeader fill the answer meanwhile;
 * Finish settles the result and completes done, after which the answer is the waiter's. The multi
 * handle is used by that thread alone, except for curl_multi_wakeup, which libcurl allows from any
 * thread.
 */
#include "engine/network/HttpTransfers.h"

#include <algorithm>
#include <chrono>

#include "engine/base/Utf8.h"
#include "engine/system/Application.h"

namespace engine {

namespace {

constexpr long kMostRedirects = 32;
constexpr int kLongestPause = 60'000;  // ms; whoever has news wakes the thread
constexpr std::chrono::milliseconds kHeldPeriod{1};
constexpr size_t kLongestBody = 128 << 20;  // a packed one may claim to be without end

size_t TakeBody(const char* data, size_t, size_t size, void* transfer) {
  auto& to = *static_cast<HttpTransfer*>(transfer);
  // The body never exceeds the limit, so the subtraction can't wrap. Returning less than size
  // makes libcurl fail with CURLE_WRITE_ERROR, which Failure turns into DataProcessingError.
  if (size > kLongestBody - to.answer.body.size()) return 0;  // which ends the transfer
  to.answer.body.append(data, size);
  to.downloaded = to.answer.body.size();
  return size;
}

// Called for each line, also for those of answers that only redirect.
size_t TakeHeader(const char* data, size_t, size_t size, void* transfer) {
  HttpAnswer& answer = static_cast<HttpTransfer*>(transfer)->answer;
  const std::string_view line(data, size);
  // A status line starts a new answer, so headers of a redirect don't mix with those of its
  // target. The line is kept as error text, such as "HTTP/1.1 404 Not Found", until Finish knows
  // whether it is one.
  if (line.starts_with("HTTP/")) {
    answer.headers.clear();
    answer.error = Trimmed(line);
  } else if (const size_t colon = line.find(':'); colon != line.npos) {
    std::string& value = answer.headers[std::string(line.substr(0, colon))];
    // A repeated header is joined: the values a and b become "a, b".
    if (!value.empty()) value += ", ";
    value += Trimmed(line.substr(colon + 1));
  }
  return size;
}

curl_slist* HeaderList(const HttpTransfer& transfer) {
  curl_slist* list = nullptr;
  const auto add = [&](const std::string& line) { list = curl_slist_append(list, line.c_str()); };
  // libcurl takes "Name:" as an order to leave the header out, so one with an empty value has to
  // be written "Name;".
  for (const auto& [name, value] : transfer.headers) add(value.empty() ? name + ";" : name + ": " + value);
  if (!transfer.headers.contains("Content-Type")) add("Content-Type:");  // a name without a value sends none
  add("Expect:");                                                        // no question before a long body
  return list;
}

// GET and DELETE without a body and any HEAD need no more than the method. The others go out as a
// POST whose method name is replaced, so that PUT and PATCH send their body even when it is empty.
void SetMethod(CURL* handle, const HttpTransfer& transfer) {
  const bool hasBody = !transfer.body.empty();
  switch (transfer.method) {
    case HttpMethod::HEAD:
      curl_easy_setopt(handle, CURLOPT_NOBODY, 1L);
      return;
    case HttpMethod::GET:
      if (!hasBody) return;
      break;
    case HttpMethod::DELETE:
      if (!hasBody) {
        curl_easy_setopt(handle, CURLOPT_CUSTOMREQUEST, "DELETE");
        return;
      }
      break;
    default:
      break;
  }
  // The size is given because a body may contain zero bytes. libcurl doesn't copy the body; it
  // stays valid because the transfer lives at least until End.
  curl_easy_setopt(handle, CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(transfer.body.size()));
  curl_easy_setopt(handle, CURLOPT_POSTFIELDS, transfer.body.data());
  if (transfer.method != HttpMethod::POST) {
    curl_easy_setopt(handle, CURLOPT_CUSTOMREQUEST, EnumText(transfer.method).c_str());
  }
}

HttpAnswer Failure(CURLcode code) {
  // Starts from an empty answer, so a body or headers that came before the failure are dropped and
  // the code is 0.
  HttpAnswer answer;
  const bool isOfData = code == CURLE_WRITE_ERROR || code == CURLE_BAD_CONTENT_ENCODING || code == CURLE_OUT_OF_MEMORY;
  answer.result = isOfData ? HttpResult::DataProcessingError : HttpResult::ConnectionError;
  answer.error = code == CURLE_OPERATION_TIMEDOUT ? "request timeout" : curl_easy_strerror(code);
  return answer;
}

}  // namespace

HttpTransfers::HttpTransfers() {
  // The global set-up of libcurl runs once per process, however many HttpTransfers are made.
  static const CURLcode started = curl_global_init(CURL_GLOBAL_DEFAULT);
  _multi = started == CURLE_OK ? curl_multi_init() : nullptr;
  if (_multi == nullptr) throw InvalidOperationError("Requests to web servers can't be served.");
  _thread = std::thread([this] { Loop(); });
}

HttpTransfers::~HttpTransfers() {
  {
    std::lock_guard lock(_mutex);
    _closing = true;
  }
  curl_multi_wakeup(_multi);
  // The thread ends its running transfers on the way out. Only then may the multi handle go, as
  // libcurl wants the single handles removed first.
  _thread.join();
  curl_multi_cleanup(_multi);
}

void HttpTransfers::Start(std::shared_ptr<HttpTransfer> transfer) {
  {
    std::lock_guard lock(_mutex);
    _underWay.push_back(transfer);
    _added.push_back(std::move(transfer));
  }
  curl_multi_wakeup(_multi);
}

void HttpTransfers::Abort(HttpTransfer& transfer) {
  // The thread drops the transfer on its next pass. Completing done is left to the caller, who
  // needn't wait for that.
  transfer.isAborted = true;
  curl_multi_wakeup(_multi);
}

// The function is called with the mutex locked, so it must not call back into this class. Its
// result can change without a notification, hence the look every millisecond. With nothing under
// way it returns at once.
void HttpTransfers::AwaitNews(const std::function<bool(int)>& isHeld) {
  std::unique_lock lock(_mutex);
  const auto isOver = [&] {
    return _hasNews || std::ranges::all_of(_underWay, [&](const auto& transfer) { return isHeld(transfer->port); });
  };
  while (!isOver()) _news.wait_for(lock, kHeldPeriod);
  // Used up here, so that one ended request releases one call.
  _hasNews = false;
}

void HttpTransfers::Loop() {
  while (true) {
    std::vector<std::shared_ptr<HttpTransfer>> added;
    {
      std::lock_guard lock(_mutex);
      if (_closing) break;
      added.swap(_added);
    }
    for (auto& transfer : added) Begin(std::move(transfer));
    std::erase_if(_running, [this](Running& running) {
      // A transfer aborted before it began goes through Begin as well and is removed here, before
      // any data moves.
      if (!running.transfer->isAborted) return false;
      End(running);
      return true;
    });

    int count = 0;
    curl_multi_perform(_multi, &count);
    // Published for AwaitNews, which knows a request by its local port; until there is a
    // connection it isn't a usable one.
    for (const Running& running : _running) {
      long port = 0;
      curl_easy_getinfo(running.handle, CURLINFO_LOCAL_PORT, &port);
      running.transfer->port = static_cast<int>(port);
    }
    while (const CURLMsg* message = curl_multi_info_read(_multi, &count)) {
      if (message->msg != CURLMSG_DONE) continue;
      const auto running = std::ranges::find(_running, message->easy_handle, &Running::handle);
      // The result is passed by value because the message is no longer valid once End has removed
      // the handle.
      Finish(*running, message->data.result);
      _running.erase(running);
    }
    // A wake-up that comes while the thread is busy isn't lost: it makes this call return at once.
    curl_multi_poll(_multi, nullptr, 0, kLongestPause, nullptr);
  }
  for (Running& running : _running) End(running);
}

void HttpTransfers::Begin(std::shared_ptr<HttpTransfer> transfer) {
  CURL* handle = curl_easy_init();
  Running& running = _running.emplace_back(handle, HeaderList(*transfer), std::move(transfer));
  // The callbacks get the address of the transfer, not of the Running entry, which moves when the
  // vector grows or shrinks.
  HttpTransfer& request = *running.transfer;
  static const std::string agent = std::string(Application::ProductName()) + "/" + std::string(Application::Version());

  curl_easy_setopt(handle, CURLOPT_URL, request.address.c_str());
  curl_easy_setopt(handle, CURLOPT_PROTOCOLS_STR, "http,https");
  curl_easy_setopt(handle, CURLOPT_REDIR_PROTOCOLS_STR, "http,https");
  curl_easy_setopt(handle, CURLOPT_FOLLOWLOCATION, 1L);
  curl_easy_setopt(handle, CURLOPT_MAXREDIRS, kMostRedirects);
  curl_easy_setopt(handle, CURLOPT_NOSIGNAL, 1L);
  curl_easy_setopt(handle, CURLOPT_QUICK_EXIT, 1L);       // a name that is being looked up holds nobody back
  curl_easy_setopt(handle, CURLOPT_ACCEPT_ENCODING, "");  // all that the library knows
  curl_easy_setopt(handle, CURLOPT_USERAGENT, agent.c_str());
  curl_easy_setopt(handle, CURLOPT_HTTPHEADER, running.headers);
  SetMethod(handle, request);
  curl_easy_setopt(handle, CURLOPT_WRITEFUNCTION, TakeBody);
  curl_easy_setopt(handle, CURLOPT_WRITEDATA, &request);
  curl_easy_setopt(handle, CURLOPT_HEADERFUNCTION, TakeHeader);
  curl_easy_setopt(handle, CURLOPT_HEADERDATA, &request);
  curl_multi_add_handle(_multi, handle);
}

void HttpTransfers::Finish(Running& running, CURLcode code) {
  HttpTransfer& transfer = *running.transfer;
  HttpAnswer& answer = transfer.answer;
  if (code == CURLE_OK) {
    long status = 0;
    curl_easy_getinfo(running.handle, CURLINFO_RESPONSE_CODE, &status);
    answer.code = static_cast<int>(status);
    answer.result = status < 400 ? HttpResult::Success : HttpResult::ProtocolError;
    // Below 400 the status line is no error; from 400 on it stays as the error text.
    if (status < 400) answer.error.clear();
  } else {
    answer = Failure(code);
  }
  // Comes after the last write to the answer, which the waiter may take from here on, and before
  // End reports news, so that whoever AwaitNews releases finds the task completed.
  transfer.done.TrySetResult();
  End(running);
}

void HttpTransfers::End(Running& running) noexcept {
  curl_multi_remove_handle(_multi, running.handle);
  curl_easy_cleanup(running.handle);
  // libcurl doesn't copy the header list, so it is freed after the handle that uses it.
  curl_slist_free_all(running.headers);
  {
    std::lock_guard lock(_mutex);
    std::erase(_underWay, running.transfer);
    _hasNews = true;
  }
  _news.notify_all();
}

}  // namespace engine
