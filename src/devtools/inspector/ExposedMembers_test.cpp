/*
 * Tests that classes described with expose options turn into lists of members, and that those
 * members work on live objects. Boiler carries the marks, TeaBoiler derives from it and describes
 * Vent anew without a mark, and Shed has none. The fixture registers the three; the tests then go
 * from the lists to reading, writing and calling through them, to finding instances, and to
 * turning texts into values.
 */
#include "devtools/inspector/ExposedMembers.h"

#include <gtest/gtest.h>

#include "core/values/StringExtensions.h"
#include "engine/base/Testing.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/Describe.h"

namespace vantor {
namespace {

using namespace engine;

class Boiler : public Component {
 public:
  float steam = 2.5f;
  bool isHot = true;
  // Marked like steam, but the leading underscore keeps it out of the list for TeaBoiler.
  int _rivets = 7;
  int calls = 0;
  inline static int built = 3;

  int Pressure() const { return _pressure; }
  void SetPressure(int pressure) { _pressure = pressure; }
  // Described with a getter alone, which makes the property one that can't be written.
  int Age() const { return 80; }
  // Adds to calls where the override subtracts, so the sign tells which of the two ran.
  virtual void Vent(std::string where, int times, bool loud) { calls += times; }
  static void Forget() {}

  static void Describe(TypeBuilder& type) {
    type.Class<Boiler>("Depot.Boiler")
        .Base<Component>()
        .Option("ExposeClass")
        .Field("steam", &Boiler::steam)
        .Option("ExposeField", "Steam")
        .Option("Max", 10)
        .Field("isHot", &Boiler::isHot)
        .Field("_rivets", &Boiler::_rivets)
        .Option("ExposeField")
        .Static("built", &Boiler::built)
        .Option("ExposeField")
        .Property("Pressure", &Boiler::Pressure, &Boiler::SetPressure)
        .Option("ExposeProperty")
        .Property("Age", &Boiler::Age)
        .Option("ExposeProperty")
        .Operation("Vent", &Boiler::Vent, {"where", "times", "loud"})
        .Option("ExposeMethod")
        .Operation("Forget", &Boiler::Forget)
        .Option("ExposeMethod");
  }

 private:
  int _pressure = 4;
};

class TeaBoiler : public Boiler {
 public:
  int cups = 1;
  void Vent(std::string where, int times, bool loud) override { calls -= times; }
  // Vent is described here without ExposeMethod. It is still listed for TeaBoiler, once, because
  // the base's description has the mark.
  static void Describe(TypeBuilder& type) {
    type.Class<TeaBoiler>("Depot.TeaBoiler")
        .Base<Boiler>()
        .Field("cups", &TeaBoiler::cups)
        .Option("ExposeField")
        .Operation("Vent", &TeaBoiler::Vent, {"where", "times", "loud"});
  }
};

// Not marked, and of no use to the tools.
class Shed : public Component {
 public:
  static void Describe(TypeBuilder& type) { type.Class<Shed>("Depot.Shed").Base<Component>(); }
};

std::string NamesOf(const ExposedMembers& members) {
  std::vector<std::string> names;
  for (const auto& member : members) names.push_back(member->Name());
  return Joined(names, " ");
}

class ExposedMembersTest : public testing::Test {
 protected:
  // The member test is built before this body runs, so its app exists by the time the classes are
  // registered.
  ExposedMembersTest() { TypeRegistry::Current().Add<Boiler, Shed, TeaBoiler>(); }
  TestApp test;
};

TEST_F(ExposedMembersTest, MarksGoDownToDerivedClassesButForPrivateAndStaticMembers) {
  const auto classes = FindExposedClasses();
  EXPECT_EQ(std::ranges::count(classes, &TypeInfoOf<Boiler>()), 1);
  EXPECT_EQ(std::ranges::count(classes, &TypeInfoOf<TeaBoiler>()), 1);
  EXPECT_EQ(std::ranges::count(classes, &TypeInfoOf<Shed>()), 0);

  EXPECT_EQ(NamesOf(FindExposedFields(TypeInfoOf<Boiler>())), "steam _rivets built");
  // The class's own cups comes first, then the inherited steam. The private _rivets and the static
  // built stay with Boiler.
  EXPECT_EQ(NamesOf(FindExposedFields(TypeInfoOf<TeaBoiler>())), "cups steam");
  EXPECT_EQ(NamesOf(FindExposedProperties(TypeInfoOf<TeaBoiler>())), "Pressure Age");
  EXPECT_EQ(NamesOf(FindExposedMethods(TypeInfoOf<Boiler>())), "Vent Forget");
  EXPECT_EQ(NamesOf(FindExposedMethods(TypeInfoOf<TeaBoiler>())), "Vent");
}

TEST_F(ExposedMembersTest, MembersAreReadWrittenAndCalledOnObjectsOfDerivedClasses) {
  auto& boiler = SceneObject::Create("Urn")->Add<TeaBoiler>();
  const auto fields = FindExposedFields(TypeInfoOf<TeaBoiler>());
  // Index 1 is steam, because the own field cups takes index 0.
  const auto& steam = *fields[1];
  EXPECT_EQ(steam.GetCommandKey(&boiler), "steam(2.5)");
  EXPECT_EQ(steam.GroupName(), "Steam");
  // The mark of cups names no group, so the simple name of the exposed class stands in.
  EXPECT_EQ(fields[0]->GroupName(), "TeaBoiler");
  EXPECT_EQ(steam.editableExposeAttribute()->Max, 10);
  // An int is given to a float field, so the write has to convert it.
  steam.Set(&boiler, {Value::Of(6)});
  EXPECT_EQ(boiler.steam, 6);

  const auto properties = FindExposedProperties(TypeInfoOf<TeaBoiler>());
  properties[0]->Set(&boiler, {Value::Of(9)});
  EXPECT_EQ(boiler.Pressure(), 9);
  EXPECT_THROW(properties[1]->Set(&boiler, {Value::Of(9)}), InvalidOperationError);

  const auto vent = FindExposedMethods(TypeInfoOf<TeaBoiler>())[0];
  // A command shows fresh parameter values, not past arguments: an empty text in quotes, zero and
  // False.
  EXPECT_EQ(vent->GetCommandKey(&boiler), R"(Vent("",0,False))");
  vent->Set(&boiler, {Value::Of<std::string>("up"), Value::Of(2), Value::Of(true)});
  // The count starts at 0 and the override takes 2 away, so a call by way of TeaBoiler's list
  // reached the override.
  EXPECT_EQ(boiler.calls, -2);
}

TEST_F(ExposedMembersTest, FindsComponentsThatLiveWhetherActiveOrNot) {
  const auto first = SceneObject::Create("First");
  first->Add<Boiler>();
  first->SetActive(false);
  SceneObject::Create("Second")->Add<TeaBoiler>();
  SceneObject::CreateAsleep("Template")->Add<Boiler>();
  const auto instances = GetInstancesOfType(TypeInfoOf<Boiler>());
  // Three objects have a boiler. The inactive First counts, and so does Second, whose TeaBoiler is
  // a Boiler; the one created asleep does not.
  ASSERT_EQ(instances.size(), 2u);
  EXPECT_EQ(GetInstanceName(instances[0].Get()), "First");
  EXPECT_EQ(GetInstancesOfType(TypeInfoOf<TeaBoiler>()).size(), 1u);
}

TEST_F(ExposedMembersTest, TextsBecomeValuesInAnyLetters) {
  EXPECT_EQ(TextOf(ValueFrom(TypeOf<bool>(), " tRUE ")), "True");
  EXPECT_EQ(TextOf(ValueFrom(TypeOf<float>(), " 0.5")), "0.5");
  // Blanks belong to a text value, so they stay here although they are dropped for numbers and
  // truth values.
  EXPECT_EQ(TextOf(ValueFrom(TypeOf<std::string>(), " 0.5")), " 0.5");
  EXPECT_THROW(ValueFrom(TypeOf<bool>(), "yes"), FormatError);
  EXPECT_THROW(ValueFrom(TypeOf<int>(), "0.5"), FormatError);
}

}  // namespace
}  // namespace vantor
