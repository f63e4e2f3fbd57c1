/*
 * Lets the content check itself and compares what it reports. The project's own content must give
 * no problems at all. A temporary folder of files with deliberate mistakes, mounted beside it,
 * must give just the expected ones.
 */
#include "engine/content/Content.h"

#include <gtest/gtest.h>

#include <fstream>

#include "engine/base/Testing.h"
#include "engine/system/Testing.h"

namespace vantor {

namespace {

using namespace engine;

TEST(ContentTest, HasNoMistakes) {
  TestApp test;
  Content& content = Content::Current();
  content.Mount(Content::ProjectFolder());
  // Each problem becomes a failure of its own, so one run lists them all.
  for (const ContentProblem& problem : content.Validate()) ADD_FAILURE() << "content/" << problem.Text();
}

TEST(ContentTest, MistakesThatOnlyTheGameKnowsAreFound) {
  TestApp test;
  const TestFolder folder;
  // The ids after # do exist among the children. What is wrong is elsewhere, such as the missing
  // closeButton, the unknown upgrade and the misspelt sound.
  std::ofstream(folder / "Broken.template.json") << R"({"rect": {}, "components": [
    {"type": "Zelkor.UI.GenericPopupView", "titleText": "#title", "messageText": "#title", "okButton": "#ok"},
    {"type": "vantor.EntityParameterInitializer", "_baseUpgradeId": "rusty"}],
    "children": [
      {"rect": {}, "id": "title", "components": [{"type": "engine.Label"}]},
      {"rect": {}, "id": "ok", "name": "Ok", "components": [
        {"type": "Zelkor.UI.ButtonView", "_onClickSound": {"Id": "Clikc"}}]}]})";
  // The first rule is complete; the second lacks IsReadOnly, which the expected message demands.
  std::ofstream(folder / "Store.asset.json") << R"({"type": "Zelkor.DataCacheNS.DataCacheOnlineConfig",
    "_gameKeyComparers": [{"Key": "OnlineDataCache.ServerPatches", "AuthorityOverride": "SERVER_AUTHORITY", "IsReadOnly": true},
                          {"Key": "OnlineRequirements", "AuthorityOverride": "SERVER_AUTHORITY"}]})";
  // Unknown sections, fields and types stand beside references that lead nowhere: group c names a
  // requirement d, and dialog step 6 has no row in dialogSteps.
  std::ofstream(folder / "Wrong.settings.json") << R"({"adds": {}, "requirements": {
    "requirements": [{"requirementId": "a", "requirementType": "static", "vale": 1},
                     {"requirementId": "b", "requirementType": "moon"}],
    "requirementGroups": [{"groupId": "c", "subItems": ["d"]}]},
    "tutorial_steps": {"steps": [{"stepId": 5, "stepType": "juggle"}, {"stepId": 6, "stepType": "dialog"}],
                       "characterDialogSteps": [{"id": 1, "speaker": "nobody"}]}})";
  Content& content = Content::Current();
  content.Mount(folder);
  // The count at the end relies on the project's content having no problems of its own, since
  // those would be added to the twelve.
  content.Mount(Content::ProjectFolder());
  std::string told;
  for (const ContentProblem& problem : content.Validate()) told += problem.Text() + "\n";
  for (const char* mistake :
       {"animation controller", "closeButton is needed", "There is no rusty in combat.entityParameters",
        "Ok: Zelkor.UI.ButtonView._onClickSound: "
        "There is no sound Clikc",
        "needs the rule Key: OnlineRequirements, Authority: SERVER_AUTHORITY, ReadOnly: True",
        "adds: Nobody reads this", "requirements a.vale: Nobody reads this", "There is no type moon",
        "subItems[0]: There is no requirement d", "steps 5: There is no type juggle",
        "steps 6: dialogSteps has no row 0", "characterDialogSteps 1: Nobody is called nobody"}) {
    EXPECT_NE(told.find(mistake), std::string::npos) << mistake;
  }
  // Every problem ends with one line break, so this counts them. The search above would miss a
  // report that nobody expects.
  EXPECT_EQ(std::count(told.begin(), told.end(), '\n'), 12) << told;
}

}  // namespace
}  // namespace vantor
