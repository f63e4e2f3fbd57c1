/*
 * Tests the console's completion, its reading of arguments and its history. The completion tests
 * share a fixture with two objects and two groups, and call Complete repeatedly, so each
 * expectation depends on the choices that the calls before it left. The history test builds a
 * second history to show that commands outlast the first.
 */
#include "devtools/console/AutoCompleter.h"

#include <gtest/gtest.h>

#include "devtools/console/CommandHistory.h"
#include "devtools/console/CommandLine.h"
#include "engine/base/Testing.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/Describe.h"

namespace vantor {
namespace {

using namespace engine;

// A component with one exposed field and two exposed methods. All three names contain an "r",
// which gives the round of members something to go through.
class Signal : public Component {
 public:
  int arm = 0;
  void Raise(int degrees) { arm = degrees; }
  void Rest() { arm = 0; }
  static void Describe(TypeBuilder& type) {
    type.Class<Signal>("Line.Signal")
        .Base<Component>()
        .Option("ExposeClass")
        .Field("arm", &Signal::arm)
        .Option("ExposeField")
        .Operation("Raise", &Signal::Raise, {"degrees"})
        .Option("ExposeMethod")
        .Operation("Rest", &Signal::Rest)
        .Option("ExposeMethod");
  }
};

class AutoCompleterTest : public testing::Test {
 protected:
  AutoCompleterTest() {
    // Fields come before methods, which fixes the order arm, Raise, Rest that the tests expect.
    ExposedMembers members = FindExposedFields(TypeInfoOf<Signal>());
    for (const auto& method : FindExposedMethods(TypeInfoOf<Signal>())) members.push_back(method);
    completer.InitCommands({{"Signals", members, {north}}, {"Sidings", members, {north, south}}});
  }
  std::string Complete(std::string text) { return completer.TryAutoComplete(text) ? text : "nothing"; }

  // Members are built in the order they are declared, so the app is there before the objects are
  // created and goes after them.
  TestApp test;
  Ref<Object> north{&SceneObject::Create("North")->Add<Signal>()}, south{&SceneObject::Create("South")->Add<Signal>()};
  AutoCompleter completer;
};

TEST_F(AutoCompleterTest, GoesRoundWhatFitsAtThePartThatIsTyped) {
  EXPECT_EQ(Complete("si"), "Signals:North:");
  EXPECT_EQ(Complete("si"), "Sidings:");  // two objects: none is clear
  EXPECT_EQ(Complete("si"), "Signals:North:");
  // "Raise" is looked for among the group names, because it stands in the first part.
  EXPECT_EQ(Complete("Raise"), "nothing");

  completer.ClearCommands("Sidings:o");
  // Both names contain an "o", so the same text gives North first and South next.
  EXPECT_EQ(Complete("Sidings:o"), "Sidings:North:");
  EXPECT_EQ(Complete("Sidings:o"), "Sidings:South:");
  EXPECT_EQ(Complete("Sidings:South:r"), "Sidings:South:arm(0)");
  EXPECT_EQ(Complete("Sidings:South:r"), "Sidings:South:Raise(0)");
  EXPECT_EQ(Complete("Sidings:South:r"), "Sidings:South:Rest()");
  // Rest was the last that fits, so the search begins again at the front.
  EXPECT_EQ(Complete("Sidings:South:r"), "Sidings:South:arm(0)");
}

TEST_F(AutoCompleterTest, ReachesEveryClassOfAGroup) {
  const auto methods = FindExposedMethods(TypeInfoOf<Signal>());
  // Two entries with the same group name: the fields belong to north and the methods to south.
  completer.InitCommands({{"Line", FindExposedFields(TypeInfoOf<Signal>()), {north}}, {"Line", methods, {south}}});
  EXPECT_EQ(Complete("line::rest"), "Line:South:Rest()");
  // The methods entry is chosen at this point but has no North, so the search goes over to the
  // fields entry.
  EXPECT_EQ(Complete("Line:North"), "Line:North:");
  EXPECT_EQ(Complete("Line::rai"), "Line:South:Raise(0)");
  EXPECT_EQ(Complete("Line::arm"), "Line:North:arm(0)");
  // No colon was typed, so the group isn't whole and the search moves to the other entry of that
  // name.
  EXPECT_EQ(Complete("line"), "Line:South:");
}

TEST_F(AutoCompleterTest, RunsOnlyWhatTheTextNames) {
  EXPECT_EQ(Complete("sig::rai"), "Signals:North:Raise(0)");
  // Nothing else fits "sig" or "rai", so all three choices stay as they are.
  EXPECT_EQ(Complete("sig::rai"), "Signals:North:Raise(0)");
  EXPECT_TRUE(completer.HasPendingCommand("Signals:North:Raise(45)"));
  EXPECT_FALSE(completer.HasPendingCommand("Signals:North:Rest()"));
  completer.LaunchCommand({Value::Of(45)});
  EXPECT_EQ(static_cast<Signal&>(*north).arm, 45);
  // The completer still holds its reference, but that no longer counts once the object is
  // destroyed.
  DestroyNow(Ref<Component>(static_cast<Signal*>(north.Get())));
  EXPECT_FALSE(completer.HasPendingCommand("Signals:North:Raise(45)"));
}

TEST_F(AutoCompleterTest, ReadsTheArgumentsThatAreThere) {
  const ParentExposedRepresentation::Values defaults{Value::Of(1), Value::Of<std::string>("a"), Value::Of(false)};
  const auto read = [&](const std::string& text) {
    // A fresh copy for each text, so arguments that are left out show their defaults and not
    // values from an earlier read.
    auto values = defaults;
    return CommandLine::TryParseParameters(text, values)
               ? TextOf(values[0]) + "|" + TextOf(values[1]) + "|" + TextOf(values[2])
               : "none";
  };
  EXPECT_EQ(read("A:B:C(5)"), "5|a|False");
  // The quotes are taken off, True is read in any case, and the fourth argument is ignored as
  // there are only three values.
  EXPECT_EQ(read(R"(A:B:C(5,"x y",TRUE,more))"), "5|x y|True");
  EXPECT_EQ(read(R"(A:B:C(5,"x,true"))"), "5|x|True");  // quotes protect no comma
  EXPECT_EQ(read("A:B:C"), "none");
  EXPECT_THROW(read("A:B:C(x)"), FormatError);
  // Empty brackets still give one argument, an empty text, which is no number. Without brackets
  // nothing is read and the result is false.
  EXPECT_THROW(read("A:B:C()"), FormatError);
  EXPECT_THROW(read("A:B:C)5("), FormatError);
}

TEST(CommandHistoryTest, GoesThroughTheLastThirtyAndSurvivesAStart) {
  TestApp test;
  CommandHistory history(30);
  history.LoadCommands();
  EXPECT_EQ(history.GetPreviousCommand(), "");
  // Adds 31 commands where 30 fit, so "0" drops out.
  for (int i = 0; i <= 30; ++i) history.AddCommand(std::to_string(i));
  EXPECT_EQ(history.GetPreviousCommand(), "30");
  // Going past the newest command gives an empty line, and the step back from there gives the
  // newest again.
  EXPECT_EQ(history.GetNextCommand(), "");
  EXPECT_EQ(history.GetPreviousCommand(), "30");
  EXPECT_EQ(history.GetPreviousCommand(), "29");
  EXPECT_EQ(history.GetNextCommand(), "30");

  CommandHistory next(30);
  next.LoadCommands();
  // No command was added to this history, so all thirty come from what the first one stored.
  for (int i = 30; i >= 1; --i) EXPECT_EQ(next.GetPreviousCommand(), std::to_string(i));
  // After the oldest, "1", it goes round to the newest.
  EXPECT_EQ(next.GetPreviousCommand(), "30");
  next.ClearCommandsHistory();
  EXPECT_EQ(next.GetPreviousCommand(), "");
}

}  // namespace
}  // namespace vantor
