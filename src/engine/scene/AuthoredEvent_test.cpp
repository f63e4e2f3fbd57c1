/*
 * Reads calls from JSON text into an event of a component, raises the event, and looks at what the
 * called operations left behind. The fixture makes one object with a Door and hands its `moved`
 * field straight to the type's Read, so no scene data is needed. Names turns target names into
 * objects and gathers the complaints of reading, while complaints of raising go to the log.
 */
#include "engine/scene/AuthoredEvent.h"

#include <gtest/gtest.h>

#include "engine/base/Testing.h"
#include "engine/scene/Scene.h"
#include "engine/types/Describe.h"
#include "engine/types/Json.h"

namespace engine {

// The object that is called. `width` and `guests` show which operation ran and with what; only
// `moved` is described as a field.
class Door : public Component {
 public:
  static void Describe(TypeBuilder& type) {
    type.Class<Door>("Test.Door")
        .Base<Component>()
        .Operation("Open", &Door::Open)
        .Operation("OpenBy", &Door::OpenBy)
        .Operation("Admit", &Door::Admit)
        .Field("moved", &Door::moved);
  }
  void Open() { width = 1; }
  void OpenBy(float by) { width = by; }
  void Admit(Ref<SceneObject> guest) { guests.push_back(guest); }

  float width = 0;
  std::vector<Ref<SceneObject>> guests;
  AuthoredEvent<float> moved;
};

namespace {

// Resolves names of objects in the scene.
class Names : public ReadContext {
 public:
  Ptr<Shared> Resolve(const JsonValue& reference, const TypeInfo&) override {
    return SceneWorld::Current().FindByName(*reference.Text()).Get();
  }
  void Problem(const JsonValue&, const std::string& message) override { problems.push_back(message); }
  std::vector<std::string> problems;
};

class AuthoredEventTest : public testing::Test {
 protected:
  AuthoredEventTest() : door(&SceneObject::Create("door")->Add<Door>()) {}
  void Read(const std::string& json) {
    const JsonDocument document(json);
    TypeOf<AuthoredEvent<float>>().Read(&door->moved, document.Root(), names);
  }
  // Stands first because members are made in this order: the door needs a running app.
  TestApp test;
  Ref<Door> door;
  Names names;
};

TEST_F(AuthoredEventTest, CallsOperationsWithWhatTheyTake) {
  Read(R"({"target": "door", "operation": "Open"})");
  door->moved.Raise(3);
  EXPECT_EQ(door->width, 1);
  Read(R"([{"target": "door", "operation": "OpenBy"}])");
  door->moved.Raise(3);
  EXPECT_EQ(door->width, 3);
  // The authored 7 takes the place of the 3 that the event tells. The listener then hears 3 and
  // finds a width of 7, which gives 10 only if the authored calls ran before it.
  Read(R"([{"target": "door", "operation": "OpenBy", "argument": 7},
           {"target": "door", "operation": "SetActive", "argument": false}])");
  float heard = 0;
  door->moved.Add([&](float value) { heard = value + door->width; });
  door->moved.Raise(3);
  EXPECT_EQ(heard, 10);
  EXPECT_FALSE(door->Owner().IsActive());
  EXPECT_TRUE(names.problems.empty());
}

TEST_F(AuthoredEventTest, TellsMistakesAndOutlivesItsTargets) {
  Read(R"([{"target": "door", "operation": "Close"}, {"target": "door", "operation": "Open", "argument": 1},
           {"target": "door", "operation": "Admit"}])");
  EXPECT_EQ(names.problems, (std::vector<std::string>{"engine.SceneObject has no operation Close.",
                                                      "Open doesn't take one argument."}));
  // Only Admit is left of the three. Without an authored argument nothing is wrong with it until a
  // value is told.
  EXPECT_EQ(door->moved.Authored().size(), 1u);
  door->moved.Raise(3);  // a number is no guest
  EXPECT_TRUE(test.Logged("Admit", LogKind::Exception));
  // The copy lives outside the door, so it can be raised once its target is gone. The test passes
  // if that throws nothing.
  AuthoredEvent<float> last(door->moved);
  DestroyNow(Ref<SceneObject>(&door->Owner()));
  last.Raise(1);
}

TEST_F(AuthoredEventTest, CopiesOfATreeCallTheirOwnObjects) {
  Read(R"([{"target": "door", "operation": "Admit", "argument": "door"}])");
  int heard = 0;
  door->moved.Add([&](float) { ++heard; });
  const Ref<Door> copy = SceneObject::Instantiate(*door);
  copy->moved.Raise(1);
  // Both the target and the argument named the original's object; in the copy both mean the copy's
  // own.
  EXPECT_EQ(copy->guests, std::vector{Ref(&copy->Owner())});
  EXPECT_TRUE(door->guests.empty());
  EXPECT_EQ(heard, 0);
  EXPECT_TRUE(copy->moved.HasAuthored());
}

}  // namespace
}  // namespace engine
