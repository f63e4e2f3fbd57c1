/*
 * Checks access to members by name on a small hierarchy in which DiningCar derives from Wagon. The
 * fixture registers both classes and makes one car, and the tests read, write, call and list its
 * members through the base as well as the class. The steps of the first test build on each other,
 * since each write changes what the later lines expect.
 */
#include "core/types/IntrospectionExtensions.h"

#include <gtest/gtest.h>

#include "engine/base/Testing.h"
#include "engine/types/Describe.h"

using namespace engine;

namespace vantor {

// Shows one number both as a field and as a property, so a write through one can be seen through
// the other. IsFull is described with a getter alone, which makes it read-only.
class Wagon : public Object {
 public:
  static void Describe(engine::TypeBuilder& type) {
    type.Class<Wagon>()
        .Base<Object>()
        .Field("_seats", &Wagon::_seats)
        .Property("Seats", &Wagon::Seats, &Wagon::SetSeats)
        .Property("IsFull", &Wagon::IsFull)
        .Operation("Board", &Wagon::Board, {"people"});
  }
  int Seats() const { return _seats; }
  void SetSeats(int seats) { _seats = seats; }
  bool IsFull() const { return _seats == 0; }
  int Board(int people) { return _seats -= people; }

 private:
  int _seats = 40;
};
// Describes just its own fields; "_seats" is found through the base.
class DiningCar : public Wagon {
 public:
  static void Describe(engine::TypeBuilder& type) {
    type.Class<DiningCar>().Base<Wagon>().Field("menu", &DiningCar::menu).Field("hours", &DiningCar::hours);
  }
  std::string menu = "soup";
  float hours = 2.5f;
};

class IntrospectionExtensionsTest : public testing::Test {
 protected:
  // The members below are built before this body runs, so the TestApp is there when the classes
  // are registered.
  IntrospectionExtensionsTest() { engine::TypeRegistry::Current().Add<Wagon, DiningCar>(); }
  engine::TestApp test;
  engine::Ptr<DiningCar> car = engine::New<DiningCar>();
};

TEST_F(IntrospectionExtensionsTest, ReadsAndWritesMembersOfTheClassAndItsBases) {
  EXPECT_EQ(GetFieldValue<int>(*car, "_seats"), 40);
  // An int64_t goes into an int field by way of its text.
  EXPECT_TRUE(SetFieldValue<int64_t>(*car, "_seats", 7));
  EXPECT_EQ(GetPropertyValue<int>(*car, "Seats"), 7);
  EXPECT_TRUE(SetPropertyValue<std::string>(*car, "Seats", "12"));
  EXPECT_EQ(car->Seats(), 12);
  EXPECT_TRUE(SetFieldValue(*car, "menu", 3));
  EXPECT_EQ(car->menu, "3");
  // The braces make an empty Value, which stands for the default.
  EXPECT_TRUE(WriteField(*car, "menu", {}));
  EXPECT_EQ(car->menu, "");

  EXPECT_THROW(SetPropertyValue<std::string>(*car, "Seats", "many"), engine::FormatError);
  // Reading doesn't convert as writing does: a text asked for as an int throws.
  EXPECT_THROW(GetFieldValue<int>(*car, "menu"), engine::InvalidCastError);
  EXPECT_FALSE(SetFieldValue(*car, "wheels", 4) || SetPropertyValue(*car, "wheels", 4));
  EXPECT_FALSE(SetPropertyValue(*car, "IsFull", true));
  EXPECT_EQ(GetFieldValue<int>(*car, "wheels"), std::nullopt);

  void* owner = nullptr;
  const engine::OperationInfo* board = GetSpecificMethod(*car, "Board", owner);
  ASSERT_NE(board, nullptr);
  // The seats were set to 12 above, and boarding 2 leaves 10. The call needs the owner from the
  // lookup, as Board belongs to Wagon.
  EXPECT_EQ(*board->Invoke(owner, std::vector{Value::Of(2)}).As<int>(), 10);
}

TEST_F(IntrospectionExtensionsTest, ListsMembers) {
  // Without "menu", one field of DiningCar is left, followed by the one of Wagon.
  const auto fields = GetAllFields(car, {"menu"});
  ASSERT_EQ(fields.size(), 2u);
  EXPECT_EQ(fields[0].ToString(), "float hours = 2.5");
  EXPECT_EQ(fields[0].GetValue<float>(), 2.5f);
  EXPECT_EQ(fields[1].name, "_seats");
  // The wrong type gives an empty text and writes the log line checked next.
  EXPECT_EQ(fields[0].GetValue<std::string>(), "");
  EXPECT_TRUE(test.Logged("Data is of type \"float\" and the requested type is \"text\"... returning default(float)"));
  // Both properties and the one operation come from Wagon.
  EXPECT_EQ(GetAllProperties(car).size(), 2u);
  EXPECT_EQ(GetAllMethods(car).size(), 1u);
  EXPECT_TRUE(GetAllFields({}).empty());
}

TEST_F(IntrospectionExtensionsTest, KnowsTypes) {
  const engine::TypeInfo* type = GetTypeFromString("vantor.Wagon");
  ASSERT_EQ(type, &engine::TypeInfoOf<Wagon>());
  EXPECT_TRUE(IsEngineObject(*type));
  // The namespace is part of the name that the registry looks for.
  EXPECT_EQ(GetTypeFromString("Wagon"), nullptr);
  EXPECT_TRUE(IsList(engine::TypeOf<std::vector<int>>()));
  EXPECT_FALSE(IsList(engine::TypeOf<std::optional<int>>()));
}

}  // namespace vantor
