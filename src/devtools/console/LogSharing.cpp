/*
 * Sends the captured log to Slack, as messages or as a text file, to a channel or a person. Begin
 * takes a snapshot of the console and settles the target, then Run leads it through the steps:
 * find the person's id, post a summary, and send the log as answers to that summary. The steps
 * work on one Share, whose target and thread may still change on the way, so their order matters.
 * Each request goes through Take, which logs a failure and throws it on. What a step doesn't
 * handle itself ends in Run, and ShowResult tells it in the popup.
 */
#include "devtools/console/LogSharing.h"

#include <unistd.h>

#include <algorithm>

#include "backend/clients/ApplicationIdStatic.h"
#include "backend/identity/ApplicationIdService.h"
#include "core/services/GetService.h"
#include "devtools/console/ChatClient.h"
#include "devtools/console/DropdownHandler.h"
#include "devtools/console/LogSystem.h"
#include "devtools/console/LogTemplate.h"
#include "devtools/inspector/InGameEditorUI.h"
#include "engine/base/App.h"
#include "engine/base/Format.h"
#include "engine/base/LogConsole.h"
#include "engine/base/Workers.h"
#include "engine/interface/Button.h"
#include "engine/interface/CanvasGroup.h"
#include "engine/interface/Image.h"
#include "engine/interface/Label.h"
#include "engine/picture/Sprite.h"
#include "engine/system/Device.h"
#include "engine/types/Describe.h"

namespace vantor {

using engine::Format;

namespace {

constexpr const char* kEmitter = "InGameEditor: Sharing Logs: ";
constexpr const char* kSeparator = "-------------------------------------\n";
constexpr double kResultShownFor = 5, kButtonLockedFor = 5;  // seconds of real time
// In bytes. A text up to the first length goes whole, a longer one is cut by the second.
constexpr size_t kLongestMessage = 40'000, kPieceOfMessage = 39'500;

// Read from the settings whenever fields are built, so a changed token holds from the next share
// on.
std::pair<std::string, std::string> Token() { return {"token", LogSharingSettings::Instance()->botToken}; }

std::string DeviceName() {
  char name[256] = {};
  // One byte less than there is, so the zero at the end stays even when a long name is cut.
  gethostname(name, sizeof name - 1);
  return name;
}

// Each name may stand between stars, which makes it bold.
std::string AppText(const char* star) {
  // Without the service there is nothing to ask for a name or a version, so the whole line is left
  // out.
  if (!TryGetService<ApplicationIdService>()) return {};
  return Format("{0}App:{0} {1} | {0}Version:{0} {2} | {0}Build:{0} {3}\n", star, ApplicationIdStatic::AppSlug(),
                ApplicationIdStatic::Version(), ApplicationIdStatic::BuildNumber());
}

std::string DeviceText() {
  const engine::Device& device = engine::Device::Current();
  return Format("*Date:* {0}\n*Device:* {1} | *DeviceType:* {2} | *DeviceName:* {3}\n",
                TimeText(engine::App::Current().Clock().UtcNow()), device.model, device.platform, DeviceName());
}

std::string FileName() {
  std::string name = "logs";
  if (TryGetService<ApplicationIdService>()) {
    name += Format("_{0}({1})_{2}", ApplicationIdStatic::Version(), ApplicationIdStatic::BuildNumber(),
                   ApplicationIdStatic::AppSlug());
  }
  // In UTC, on a twelve-hour clock: 13:51:17 becomes hour 1 with PM, and the first hour after
  // midnight becomes 12 with AM.
  const engine::UtcTime now = engine::App::Current().Clock().UtcNow();
  const auto day = std::chrono::floor<std::chrono::days>(now);
  const std::chrono::year_month_day date(day);
  const std::chrono::hh_mm_ss time(std::chrono::floor<std::chrono::seconds>(now - day));
  return name + Format("_{0}_{1}_{2} {3:D2}:{4:D2}:{5:D2} {6}", static_cast<int>(date.year()),
                       static_cast<unsigned>(date.month()), static_cast<unsigned>(date.day()),
                       std::chrono::make12(time.hours()).count(), time.minutes().count(), time.seconds().count(),
                       std::chrono::is_am(time.hours()) ? "AM" : "PM");
}

// The name has to match exactly. An empty result means that nobody has it, and the callers test
// for that.
std::string FindId(const std::vector<ChatName>& names, std::string_view name) {
  const auto found = std::ranges::find(names, name, &ChatName::name);
  return found != names.end() ? found->id : "";
}

// What the log says of a step that failed, before the target: because the service was silent, or for another reason.
struct Step {
  const char *silent, *refused;
  const char* silence = "No response from request";  // what the developer reads
};
constexpr const char* kNoMessage = "No response from request when sending message to slack channel: ";
// Only kMembers and kLogs replace what the developer reads when the service is silent. The others
// keep the text from Step.
constexpr Step kMembers{
    "No response from users list: ", "Error when sending request to slack user: ", "No response from users list"};
constexpr Step kSummary{kNoMessage, "Error when sending request to slack channel: "};
constexpr Step kOtherChannel{kNoMessage, "Error when sending message to slack channel: "};
constexpr Step kLogs{kNoMessage, kSummary.refused, "No response from request when sending log detail"};
constexpr Step kChannels{"No response from request when getting channel id: ", "Error when when getting channel id: "};
constexpr Step kUpload{"No response from request: ", "Error when sending file to slack channel: "};
constexpr Step kJoin{"No response from request when joining channel: ", "Error when joining slack channel: "};

// Waits for one request and puts the step's own words to a failure. Silence is thrown anew with
// the text for the developer; another failure goes on unchanged, so callers can still decide by
// its Code(). The parameters are values because the coroutine outlives the call, and references to
// temporaries would dangle.
engine::Task<ChatAnswer> Take(Step step, std::string target, engine::Task<ChatAnswer> answer) {
  try {
    co_return co_await answer;
  } catch (const ChatSilence&) {
    engine::LogInfo(kEmitter + (step.silent + target));
    throw ChatSilence(step.silence);
  } catch (const ChatError& failure) {
    engine::LogInfo(kEmitter + (step.refused + target) + ": " + failure.Message());
    throw;
  }
}

engine::Task<ChatAnswer> SendMessage(std::string text, std::string channel, std::string threadTs) {
  ChatClient::Fields fields{{"as_user", "true"}, {"text", std::move(text)}, Token(), {"channel", std::move(channel)}};
  // Without the field the message stands by itself, as the summary must: its ts isn't known before
  // it is sent.
  if (!threadTs.empty()) fields.emplace_back("thread_ts", std::move(threadTs));
  return ChatClient::Ask("chat.postMessage", std::move(fields));
}

}  // namespace

// What one share carries from step to step. Each coroutine holds it by shared pointer, so it lives
// until the last of them is through, whatever happens to the console meanwhile.
struct LogSharing::Share {
  // The argument goes right behind the number. The file passes " | From: " and the device there,
  // the messages pass nothing.
  std::string CountText(const std::string& from = {}) const {
    return Format("{0}{1}\n(Info: {2} | Warning: {3} | Error/Assert/Exception: {4})\n", logs.size(), from,
                  counts[LogFamily::Log], counts[LogFamily::Warning], counts[LogFamily::Error]);
  }

  bool isFile;
  std::string target;  // a channel, or the id of a user
  std::string user;    // his name, when it goes to one
  CapturedLogs logs;
  EnumArray<int, LogFamily> counts{};
  // Null when no message is open in the console; then the share is about the whole list.
  std::shared_ptr<const CapturedLog> openLog;
  std::string thread;  // what else is sent answers the first message
};

// Of the fields described here only the two sprites go without "Required"; they are also the ones
// held by Ptr instead of Ref.
void LogSharing::Describe(engine::TypeBuilder& type) {
  type.Class<LogSharing>("Zelkor.InGame.Editor.LogSharing")
      .Base<Component>()
      .Field("dropdownHandler", &LogSharing::dropdownHandler)
      .Option("Required")
      .Field("validationPopupRequest", &LogSharing::validationPopupRequest)
      .Option("Required")
      .Field("shareButton", &LogSharing::shareButton)
      .Option("Required")
      .Field("validationPopup", &LogSharing::validationPopup)
      .Option("Required")
      .Field("statusImage", &LogSharing::statusImage)
      .Option("Required")
      .Field("successImage", &LogSharing::successImage)
      .Field("failureImage", &LogSharing::failureImage)
      .Field("textPopupStatus", &LogSharing::textPopupStatus)
      .Option("Required")
      .Field("textPopup", &LogSharing::textPopup)
      .Option("Required")
      .Operation("ShareLogsPopupRequest", &LogSharing::ShareLogsPopupRequest)
      .Operation("CancelShareLogs", &LogSharing::CancelShareLogs)
      .Operation("ShareLogsWithText", &LogSharing::ShareLogsWithText)
      .Operation("ShareLogsWithFile", &LogSharing::ShareLogsWithFile);
}

void LogSharing::OnWake() {
  _console = Get<LogSystem>();
  GetInParents<InGameEditorUI>()->OnHidden.Add(this, &LogSharing::CancelShareLogs);
}

void LogSharing::ShareLogsPopupRequest() {
  // Only messages already moved into the list count. Those still waiting in the queue don't open
  // the popup.
  if (_console->Logs().Count() > 0) validationPopupRequest->Owner().SetActive(true);
}
// Hides the popup and no more: a share that has begun goes on.
void LogSharing::CancelShareLogs() { validationPopupRequest->Owner().SetActive(false); }

// --- one share ---

void LogSharing::Begin(bool asFile) {
  // The list is copied here, so messages that come in or are cleared during the share don't change
  // what is sent. The counts below are taken without a wait in between and therefore fit the copy.
  const auto share = std::make_shared<Share>(Share{.isFile = asFile,
                                                   .target = dropdownHandler->GetDropdownResult(),
                                                   .logs = _console->Logs().All(),
                                                   .openLog = _console->OpenLog()});
  for (const LogFamily family : share->counts.Keys()) share->counts[family] = _console->Logs().Count(family);
  if (share->target.empty()) share->target = DropdownHandler::kFallbackChannel;
  if (share->target == DropdownHandler::kCustom) {
    share->target = dropdownHandler->CustomText();
    // Own text that starts with # is a channel, anything else a person. "@@nell" gives the user
    // "nell", while the target keeps the text as written until FindUser has an id. With only @
    // signs, or with nothing at all, find_first_not_of returns npos, min turns that into the
    // length, the user is empty and no share begins.
    if (!share->target.starts_with('#')) {
      share->user = share->target.substr(std::min(share->target.find_first_not_of('@'), share->target.size()));
      if (share->user.empty()) return;
    }
  }
  StartRoutine(&LogSharing::Run, share).Forget();
}

engine::Task<> LogSharing::Run(std::shared_ptr<Share> share) {
  // Locked against a second tap while the person is looked up. The popup closes only after
  // FindUser, so if that fails it stays open and the name can be corrected. The last line unlocks
  // it on both ways out.
  validationPopupRequest->SetInteractable(false);
  std::string error;
  try {
    if (!share->user.empty()) co_await FindUser(share);
    CancelShareLogs();
    // Not awaited, because the button's lock has its own time and mustn't hold up the sending.
    StartRoutine(&LogSharing::LockShareButton).Forget();
    co_await PostSummary(share);
    co_await (share->isFile ? UploadLogs(share) : PostLogs(share));
  } catch (const engine::Error& failure) {  // of the service, or of an address that is none
    error = failure.Message();
  }
  ShowResult(*share, error);
  validationPopupRequest->SetInteractable(true);
}

// Messages also reach those who aren't on the list, by whatever name the service knows them.
engine::Task<> LogSharing::FindUser(std::shared_ptr<Share> share) {
  ChatAnswer answer;
  try {
    answer = co_await Take(kMembers, share->user, ChatClient::Ask("users.list", {Token()}));
  } catch (const ChatError& failure) {
    // For messages a refusal with a code, such as missing_scope, is no obstacle: the list stays
    // empty and the target remains "@tom" as written. A file needs the id, and a failure without a
    // code is passed on in both cases.
    if (share->isFile || failure.Code().empty()) throw;
  }
  const std::string id = FindId(answer.members, share->user);
  if (!id.empty()) share->target = id;
  if (id.empty() && share->isFile) throw ChatError("no corresponding user ID for " + share->user);
}

// Posts the first message and keeps its ts as the thread for all that follows. If a channel
// doesn't exist, the fallback channel gets the summary instead. A person has no such replacement,
// nor has the fallback channel itself.
engine::Task<> LogSharing::PostSummary(std::shared_ptr<Share> share) {
  const std::string about = share->openLog ? "*Log Type:* " + std::string(share->openLog->TypeName())
                                           : "*Logs Count:* " + std::to_string(share->logs.size());
  const std::string summary = AppText("*") + about + " | *From:* " + DeviceName();
  try {
    share->thread = (co_await Take(kSummary, share->target, SendMessage(summary, share->target, {}))).ts;
    co_return;
  } catch (const ChatError& failure) {
    const bool hasOther = share->user.empty() && share->target != DropdownHandler::kFallbackChannel;
    if (failure.Code() != "channel_not_found" || !hasOther) throw;
  }
  // The second attempt stands behind the handler because co_await isn't allowed inside a catch.
  // The exchange changes the target for the later steps as well: after "#kitchen" is refused, the
  // log itself also goes to the fallback channel, and ShowResult names that one.
  const std::string missing = std::exchange(share->target, DropdownHandler::kFallbackChannel);
  const std::string failed = missing + ": channel_not_found.\nFailed to backup on " + share->target + " channel";
  share->thread = (co_await Take(kOtherChannel, failed, SendMessage(summary, share->target, {}))).ts;
  const std::string which =
      share->isFile ? kOtherChannel.refused + missing + ": channel_not_found." : "Channel not found: " + missing;
  engine::LogWarning(kEmitter + which + "\nSuccessfully sent on the Slack backup channel! Check on " + share->target);
}

engine::Task<> LogSharing::PostLogs(std::shared_ptr<Share> share) {
  std::string text;
  if (share->openLog) {
    text = Format("*Sharing a single log:*\n\n*Log Type:* {0}\n", share->openLog->TypeName()) + DeviceText() +
           kSeparator + kSeparator + share->openLog->ToString();
  } else {
    // Joining a long list takes time, so a worker does it. The lambda holds the share, whose copy
    // of the list no step changes.
    text = "*Sharing all logs:*\n\n*Logs Count:* " + share->CountText() + DeviceText() + kSeparator + kSeparator +
           co_await engine::RunOnWorker([share] { return LogList::ToString(share->logs); });
  }
  // Each piece is awaited before the next is sent, which keeps them in order in the thread. If one
  // fails, those before it have already arrived.
  for (std::string& piece : ListSeparation(text)) {
    co_await Take(kLogs, share->target, SendMessage(std::move(piece), share->target, share->thread));
  }
}

// Cuts by bytes: 40'000 stay whole, 40'001 become 39'500 and 501. Once something has been cut, the
// smaller limit holds for the rest too, so 79'000 give two pieces of 39'500. An empty text gives
// one empty piece.
std::vector<std::string> LogSharing::ListSeparation(std::string_view logs) {
  std::vector<std::string> pieces;
  while (logs.size() > (pieces.empty() ? kLongestMessage : kPieceOfMessage)) {
    size_t end = kPieceOfMessage;
    while ((logs[end] & 0xC0) == 0x80) --end;  // not within a letter
    pieces.emplace_back(logs.substr(0, end));
    logs.remove_prefix(end);
  }
  pieces.emplace_back(logs);
  return pieces;
}

engine::Task<> LogSharing::UploadLogs(std::shared_ptr<Share> share) {
  // An open message is sent as text first; the file that follows still contains the whole list.
  if (share->openLog) {
    const std::string text = DeviceText() + kSeparator + "```" + share->openLog->ToString() + "```";
    co_await Take(kLogs, share->target, SendMessage(text, share->target, share->thread));
  }
  std::string channel = share->target;
  // The upload takes an id, not a name. For a person FindUser has already put it into the target.
  // For a channel it is looked up by the name without its #, so "#share-logs" is sought as
  // "share-logs".
  if (share->user.empty()) {
    const ChatClient::Fields all{Token(), {"exclude_archived", "true"}, {"limit", "1000"}};
    const ChatAnswer answer = co_await Take(kChannels, share->target, ChatClient::Ask("conversations.list", all));
    const std::string name = share->target.substr(1);
    channel = FindId(answer.channels, name);
    if (channel.empty()) throw ChatError("no corresponding channel ID for " + name);
  }

  const engine::Device& device = engine::Device::Current();
  const std::string from = DeviceName();
  const std::string head =
      AppText("") + "Logs Count: " + share->CountText(" | From: " + from) +
      Format("Date: {0}\nDevice: {1}\nDeviceType: {2}\nDeviceName: {3}\n",
             TimeText(engine::App::Current().Clock().UtcNow()), device.model, device.platform, from) +
      kSeparator + kSeparator;
  const std::string name = FileName();
  // Both attempts below use these fields, so the text is put together only once.
  const ChatClient::Fields fields{
      {"title", name},
      Token(),
      {"channels", channel},
      {"content", co_await engine::RunOnWorker([share, head] { return head + LogList::ToString(share->logs); })},
      {"filename", name + ".txt"},
      {"thread_ts", share->thread}};
  try {
    co_await Take(kUpload, share->target, ChatClient::Ask("files.upload", fields));
    co_return;
  } catch (const ChatError& failure) {
    // Only a channel can be joined, so for a person the same refusal is final. After joining, the
    // upload is tried once more, and a second failure goes to Run.
    if (failure.Code() != "not_in_channel" || !share->user.empty()) throw;
  }
  co_await Take(kJoin, share->target, ChatClient::Ask("conversations.join", {Token(), {"channel", channel}}));
  co_await Take(kUpload, share->target, ChatClient::Ask("files.upload", fields));
}

// --- how it went ---

engine::Task<> LogSharing::LockShareButton() {
  shareButton->SetInteractable(false);
  co_await engine::RealSeconds(kButtonLockedFor);
  shareButton->SetInteractable(true);
}

// An empty error means success. The popup names the person without the @, or the channel that was
// used in the end.
void LogSharing::ShowResult(const Share& share, const std::string& error) {
  const bool isToUser = !share.user.empty(), isDone = error.empty();
  const std::string& receiver = isToUser ? share.user : share.target;
  statusImage->SetSprite(isDone ? successImage : failureImage);
  textPopupStatus->SetText(isDone ? "Successfully" : "Failure");
  textPopupStatus->SetColor(isDone ? ColorFromBytes(0, 163, 255) : ColorFromBytes(255, 1, 62));
  if (isDone) {
    // A channel other than the fallback is named only if the service for the app's identity is
    // there.
    const bool isOfApp =
        isToUser || receiver == DropdownHandler::kFallbackChannel || TryGetService<ApplicationIdService>();
    textPopup->SetText("sent on Slack !\n\n" + std::string(isToUser ? "user: " : "Check on ") +
                       (isOfApp ? receiver : "Empty app-name"));
  } else {
    const std::string what = std::string("Error sending data to slack ") + (isToUser ? "user" : "channel");
    textPopup->SetText(what + "\n" + receiver + "\n\n" + error);
    engine::LogError(kEmitter + what + ": " + receiver + "\n" + error);
  }
  // The routine of an earlier result is stopped first, or its end could cut short the time of the
  // new one.
  StopRoutine(_result);
  _result = StartRoutine(ShowForAMoment, validationPopup, kResultShownFor);
}

}  // namespace vantor
