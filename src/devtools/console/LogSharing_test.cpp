/*
 * Tests sharing from the tap on a button to the requests that arrive at a scripted server, and to
 * the result that the popup shows. The fixture gives every route a good answer and logs one
 * message; a test then replaces single answers with Once to bring about a failure. ShareAs goes
 * through the popup as a user would, and Sent reads back what the server received.
 */
#include "devtools/console/LogSharing.h"

#include "devtools/console/ChatClient.h"
#include "devtools/console/Testing.h"
#include "engine/interface/Dropdown.h"
#include "engine/network/testing/ScriptedServer.h"

namespace vantor {
namespace {

using namespace engine;

struct LogSharingTest : EditorTest {
  LogSharingTest() {
    LogSharingSettings::Instance()->apiAddress = server.Address();
    LogSharingSettings::Instance()->botToken = "bot-secret";
    server.On("users.list", {.body = R"({"ok": true, "members": [{"name": "nell", "id": "U7"}]})"});
    server.On("conversations.list", {.body = R"({"ok": true, "channels": [{"name": "share-logs", "id": "C1"}]})"});
    server.On("chat.postMessage", {.body = R"({"ok": true, "ts": "12.5", "message": {"text": "x"}})"});
    server.On("files.upload", {.body = R"({"ok": true})"});
    server.On("conversations.join", {.body = R"({"ok": true})"});
    LogInfo("The kettle whistles");
    Tap("Tab");
    // Messages reach the list only at intervals, so the test waits until the console has moved
    // this one.
    test.Seconds(1.1);
  }
  // Holds for every test here, with failures too: the token mustn't get into the log.
  ~LogSharingTest() override { EXPECT_FALSE(test.Logged("bot-secret")); }
  // Until the result is there.
  void ShareAs(const std::string& button, int option = 0, const std::string& other = {}) {
    // Option 0 leads to #share-logs in these tests, option 1 to the text written in "Other".
    Tap("Share");
    Find<Dropdown>("With").SetValue(option);
    test.Frames();
    if (!other.empty()) Write("Other", other);
    Tap(button);
    // The limit lets a share without a result fail in the expectations instead of running forever.
    for (int i = 0; i < 2000 && !Sees("Shared"); ++i) test.Frames();
  }
  std::string Sent(const std::string& route, const char* parameter, size_t index = 0) {
    const auto requests = server.Requests(route);
    // A request that wasn't made gives "nothing", so the comparison fails with a readable text and
    // nothing is read past the end.
    return index < requests.size() ? requests[index].Parameter(parameter) : "nothing";
  }
  ScriptedServer server;
};

TEST_F(LogSharingTest, AFileGoesToAChannelThatTheBotHasToJoinFirst) {
  // Only the first upload is refused. The one with index 1 is the repetition after joining, and it
  // must carry the same thread and content.
  server.Once("files.upload", {.body = R"({"ok": false, "error": "not_in_channel"})"});
  ShareAs("AsFile");
  EXPECT_TRUE(Shows("Check on #share-logs"));
  EXPECT_EQ(Sent("chat.postMessage", "channel"), "#share-logs");
  EXPECT_EQ(Sent("conversations.join", "channel"), "C1");
  EXPECT_EQ(Sent("files.upload", "channels", 1), "C1");
  EXPECT_EQ(Sent("files.upload", "thread_ts", 1), "12.5");
  EXPECT_EQ(Sent("files.upload", "token", 1), "bot-secret");
  EXPECT_NE(Sent("files.upload", "content", 1).find("The kettle whistles"), std::string::npos);
  // The name ends in AM or PM, whatever the time of the test.
  EXPECT_TRUE(Sent("files.upload", "filename").ends_with("M.txt"));
}

TEST_F(LogSharingTest, TheOpenMessageGoesToAPerson) {
  Write("Filter", "kettle");
  // Opens the message, so the share is about this one and not the whole list.
  Tap("Cell");
  ShareAs("AsText", 1, "@@nell");
  EXPECT_TRUE(Shows("user: nell"));
  // Both @ signs are gone before the search, and the id from users.list takes the place of the
  // name.
  EXPECT_EQ(Sent("chat.postMessage", "channel"), "U7");
  EXPECT_EQ(Sent("chat.postMessage", "thread_ts", 1), "12.5");
  const std::string text = Sent("chat.postMessage", "text", 1);
  EXPECT_TRUE(text.starts_with("*Sharing a single log:*") && text.ends_with("The kettle whistles")) << text;
}

TEST_F(LogSharingTest, MessagesReachThoseWhoAreNotOnTheList) {
  // A refusal with a code: for messages the share goes on with the name as it was written.
  server.Once("users.list", {.body = R"({"ok": false, "error": "missing_scope"})"});
  ShareAs("AsText", 1, "@tom");
  EXPECT_TRUE(Shows("user: tom"));
  EXPECT_EQ(Sent("chat.postMessage", "channel"), "@tom");
}

TEST_F(LogSharingTest, AWrongAddressOfTheServiceIsToldToo) {
  // This error comes from the address and not from an answer, yet it has to end in the same popup.
  LogSharingSettings::Instance()->apiAddress = "chat of the team";
  ShareAs("AsFile");
  EXPECT_TRUE(Shows("Failure"));
  EXPECT_TRUE(TookNotice("Error sending data to slack channel"));
  // Longer than the five seconds for which the share button is locked.
  test.Seconds(5.1);
  Tap("Share");
  Tap("ShareRequest/Buttons/No");  // it answers again
  EXPECT_FALSE(Sees("ShareRequest"));
}

TEST_F(LogSharingTest, AMissingChannelHasAnother) {
  server.Once("chat.postMessage", {.body = R"({"ok": false, "error": "channel_not_found"})"});
  ShareAs("AsText", 1, "#kitchen");
  EXPECT_TRUE(Shows("Check on #share-logs"));
  // Request 0 is the refused summary, 1 the summary in the other channel, 2 the log itself, which
  // must follow it there.
  EXPECT_EQ(Sent("chat.postMessage", "channel", 0) + Sent("chat.postMessage", "channel", 2), "#kitchen#share-logs");
  EXPECT_TRUE(TookNotice("Channel not found: #kitchen"));
}

TEST_F(LogSharingTest, FailuresAreToldWhereverTheyHappen) {
  const struct {
    const char *route, *button;
    ScriptedServer::Answer answer;
    const char* error;
  } cases[] = {
      {"users.list", "AsFile", {.body = R"({"ok": true, "members": []})"}, "no corresponding user ID for nell"},
      {"users.list", "AsFile", {.body = "<html>"}, "invalid parsing from slack response"},
      {"files.upload",
       "AsFile",
       {.body = R"({"ok": false, "error": "too_large"})"},
       "too_large status code: 200, reason phrase: OK"},
      {"chat.postMessage", "AsText", {.status = 503}, "status code: 503, reason phrase: Service Unavailable"},
      {"chat.postMessage", "AsText", {.fault = ScriptedServer::Fault::Cut}, "No response from request"},
  };
  for (const auto& [route, button, answer, error] : cases) {
    // Holds for one request, so the next case starts with the good answers again.
    server.Once(route, answer);
    ShareAs(button, 1, "nell");
    EXPECT_TRUE(Shows("Failure") && Shows(error)) << error;
    EXPECT_TRUE(TookNotice(error));
    // The result isn't checked, as not every case has to give this notice.
    TookNotice("Exception when sending HTTP request");
    test.Seconds(5.1);
    // When the search for the person fails, the popup is still open; after later failures it is
    // already closed.
    if (Sees("ShareRequest")) Tap("ShareRequest/Buttons/No");
  }
}

TEST_F(LogSharingTest, LongTextsGoInPieces) {
  const struct {
    size_t length;
    // The lengths at the limit, one above it, and a rest that just fits into the second piece.
    std::vector<size_t> pieces;
  } cases[] = {{40'000, {40'000}}, {40'001, {39'500, 501}}, {79'000, {39'500, 39'500}}};
  for (const auto& [length, expected] : cases) {
    std::vector<size_t> lengths;
    for (const std::string& piece : LogSharing::ListSeparation(std::string(length, 'x')))
      lengths.push_back(piece.size());
    EXPECT_EQ(lengths, expected);
  }
}

}  // namespace
}  // namespace vantor
