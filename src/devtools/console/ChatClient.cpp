/*
 * Sends one request to a chat service and turns its reply into a ChatAnswer. Ask takes the address
 * from LogSharingSettings, has the form put together on a worker thread, and waits for the reply
 * without blocking. Failures come out as two kinds of exception: ChatSilence when no HTTP reply
 * arrived, and ChatError for a missing address, an HTTP failure, unreadable JSON or a refusal by
 * the service.
 */
#include "devtools/console/ChatClient.h"

#include "engine/base/LogConsole.h"
#include "engine/base/Uuid.h"
#include "engine/base/Workers.h"
#include "engine/network/HttpRequest.h"
#include "engine/types/Describe.h"

namespace vantor {

namespace {

constexpr double kTimeout = 100;  // seconds, for logs of many megabytes

// A log of hours is a long text.
std::string FormBody(const ChatClient::Fields& fields, const std::string& boundary) {
  std::string body;
  for (const auto& [name, value] : fields) {
    // Names and values go in as they are. The blank line ends the headers of a part, and the line
    // break after the value belongs to the next boundary.
    body += "--" + boundary + "\r\nContent-Disposition: form-data; name=\"" + name +
            "\"\r\nContent-Type: text/plain; charset=utf-8\r\n\r\n" + value + "\r\n";
  }
  // The two hyphens at the end mark the last boundary; without them the form is incomplete.
  return body + "--" + boundary + "--\r\n";
}

// "HTTP/1.1 404 Not Found" has the phrase that belongs to the code. A success has no error text.
std::string StatusText(const engine::HttpRequest& request) {
  const std::string code = std::to_string(request.ResponseCode());
  const std::string& line = request.ErrorText();
  const size_t at = line.find(code);
  // For "HTTP/1.1 404 Not Found" the phrase is " Not Found", with its space. A text without the
  // code gives an empty phrase.
  const std::string phrase = line.empty() ? "OK" : at != line.npos ? line.substr(at + code.size()) : "";
  return "status code: " + code + ", reason phrase:" + (phrase.starts_with(' ') ? phrase : " " + phrase);
}

}  // namespace

void LogSharingSettings::Describe(engine::TypeBuilder& type) {
  type.Class<LogSharingSettings>("Zelkor.InGame.Editor.LogSharingSettings")
      .Base<DataAsset>()
      .Field("apiAddress", &LogSharingSettings::apiAddress)
      .Field("botToken", &LogSharingSettings::botToken);
}

void ChatName::Describe(engine::TypeBuilder& type) {
  type.Class<ChatName>().Field("name", &ChatName::name).Field("id", &ChatName::id);
}

void ChatAnswer::Describe(engine::TypeBuilder& type) {
  type.Class<ChatAnswer>()
      .Field("ok", &ChatAnswer::ok)
      .Field("error", &ChatAnswer::error)
      .Field("ts", &ChatAnswer::ts)
      .Field("members", &ChatAnswer::members)
      .Field("channels", &ChatAnswer::channels);
}

// The parameters are taken by value, so the coroutine keeps its own copies while it is suspended.
engine::Task<ChatAnswer> ChatClient::Ask(std::string method, Fields fields) {
  const std::string& service = LogSharingSettings::Instance()->apiAddress;
  if (service.empty()) throw ChatError("There is no address of a chat service in the content's LogSharingSettings");
  const auto request = engine::New<engine::HttpRequest>(engine::HttpMethod::POST, service + "/api/" + method);
  // The boundary must not occur in any value, or the form would be split there; a new UUID makes
  // that practically impossible.
  const std::string boundary = engine::NewUuid();
  request->SetHeader("Content-Type", "multipart/form-data; boundary=" + boundary);
  // The fields are moved into the job, so they are empty afterwards. The boundary is copied and
  // matches the one in the header.
  request->SetBody(
      co_await engine::RunOnWorker([fields = std::move(fields), boundary] { return FormBody(fields, boundary); }));
  request->SetTimeout(kTimeout);
  co_await request->Send();

  // Code 0 means that no status line came. This has to be checked first, because StatusText would
  // report it as a status.
  if (request->ResponseCode() == 0) {
    engine::LogWarning("InGameEditor: Sharing Logs: Exception when sending HTTP request: " + request->ErrorText());
    throw ChatSilence();
  }
  if (request->Result() != engine::HttpResult::Success) throw ChatError(StatusText(*request));
  ChatAnswer answer;
  try {
    answer = engine::FromJson<ChatAnswer>(request->Body());
  } catch (const engine::FormatError&) {
    throw ChatError("invalid parsing from slack response");
  }
  // The service can refuse a request that succeeded as HTTP. The bare error goes along as a second
  // argument, so a caller needn't take the message apart.
  if (!answer.ok) throw ChatError(answer.error + " " + StatusText(*request), answer.error);
  co_return answer;
}

}  // namespace vantor
