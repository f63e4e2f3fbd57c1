/*
 * Tests reading and writing records as JSON, and the table of types, on a small family of
 * described classes. Wagon brings the kinds of fields together: text, numbers, an enumeration, a
 * nested record, a list, an optional, a map and a shared object. Several tests compare the whole
 * text from ToJson, so a change in field order, defaults or escaping shows at once. Where a test
 * uses the registry, TestApp has to come first, because TypeRegistry::Current() belongs to the
 * active application.
 */
#include "engine/types/Records.h"

#include <gtest/gtest.h>

#include "engine/base/Testing.h"
#include "engine/types/Describe.h"
#include "engine/types/Json.h"

namespace engine {

// The gap before OIL lets the tests tell a value from a position: OIL is written as 4, not as 1.
ENGINE_ENUM(Fuel, COAL, OIL = 4);
// 200 doesn't fit a signed byte, so reading or writing the value as one would show.
ENGINE_ENUM_AS(Gauge, uint8_t, NARROW, BROAD = 200);

struct Point {
  // Defaults other than zero, so that a member left alone differs from one that was cleared.
  int x = 1, y = 2;
  static void Describe(TypeBuilder& type) { type.Class<Point>().Field("x", &Point::x).Field("y", &Point::y); }
};

struct Track {
  Gauge gauge = Gauge::BROAD;
  static void Describe(TypeBuilder& type) { type.Class<Track>().Field("gauge", &Track::gauge); }
};

class Cargo : public Shared {
 public:
  int weight = 10;
  // Gives no name, so the class goes by its C++ name, engine.Cargo, which a test below uses in its
  // text.
  static void Describe(TypeBuilder& type) { type.Class<Cargo>().Field("weight", &Cargo::weight); }
};
class Livestock : public Cargo {
 public:
  std::string animal;
  static void Describe(TypeBuilder& type) {
    type.Class<Livestock>("Freight.Livestock").Base<Cargo>().Field("animal", &Livestock::animal);
  }
};

class Wagon {
 public:
  virtual ~Wagon() = default;
  std::string name = "plain";
  float length = 12.5f;
  Fuel fuel = Fuel::COAL;
  Point coupling;
  std::vector<Point> wheels{{7, 7}};
  std::optional<std::string> sign;
  std::map<std::string, int> stock;
  Ptr<Cargo> cargo;
  // Not described as a field, so it stays out of the JSON and only counts runs of the AfterRead
  // hook.
  int reads = 0;
  int Weigh(int add, const std::string& unit) { return add + static_cast<int>(unit.size()) + _items; }
  static void Describe(TypeBuilder& type) {
    // OldName and Option belong to the field declared just before them, here _items.
    type.Class<Wagon>("Freight.Wagon")
        .Field("name", &Wagon::name)
        .Field("length", &Wagon::length)
        .Field("fuel", &Wagon::fuel)
        .Field("coupling", &Wagon::coupling)
        .Field("wheels", &Wagon::wheels)
        .Field("sign", &Wagon::sign)
        .Field("stock", &Wagon::stock)
        .Field("cargo", &Wagon::cargo)
        .Field("_items", &Wagon::_items)
        .OldName("items")
        .Option("hint", "how many")
        .Operation("Weigh", &Wagon::Weigh, {"add", "unit"})
        .AfterRead(&Wagon::CountRead);
  }

 private:
  void CountRead() { ++reads; }
  int _items = 3;
};

namespace {

TEST(RecordsTest, WritesDeclaredOrderAndReadsBack) {
  TestApp test;
  TypeRegistry::Current().Add<Cargo, Livestock>();
  Wagon wagon;
  // Covers a quote, a line break, a two-byte UTF-8 character and the control character 1. Only the
  // UTF-8 bytes must pass through unescaped.
  wagon.name = "a \"b\"\n\xC3\xA9\x01";
  wagon.fuel = Fuel::OIL;
  wagon.stock = {{"hay", 2}};
  auto cows = New<Livestock>();
  cows->animal = "cow";
  wagon.cargo = cows;
  const std::string text = ToJson(wagon);
  EXPECT_EQ(text, R"({"name":"a \"b\"\n)"
                  "\xC3\xA9"
                  R"(\u0001","length":12.5,"fuel":4,"coupling":{"x":1,"y":2},"wheels":[{"x":7,"y":7}],"sign":null,)"
                  R"("stock":{"keys":["hay"],"values":[2]},)"
                  R"("cargo":{"type":"Freight.Livestock","weight":10,"animal":"cow"},"_items":3})");
  const auto read = FromJson<Wagon>(text);
  EXPECT_EQ(ToJson(read), text);
  // The hook ran once for the whole record, and writing it again didn't add to the count.
  EXPECT_EQ(read.reads, 1);
  EXPECT_EQ(ToJson(ValueRecord<int>{4}), R"({"value":4})");
}

TEST(RecordsTest, ReadingOverKeepsWhatTheTextDoesNotName) {
  TestApp test;
  Wagon wagon;
  // The expected wheel is {5,2}. Its y comes from Point's default; merging into the old first
  // wheel would have left 1.
  wagon.wheels = {{1, 1}, {2, 2}};
  // "length" and "name" hold values of a wrong kind and keep their defaults. "items" reaches
  // _items through its old name, and an empty "sign" is a present text, unlike null.
  FromJsonOver(R"({"coupling":{"y":9},"wheels":[{"x":5}],"fuel":"OIL","length":"long","name":null,"sign":"","items":8,
                   "stock":{"keys":["a"],"values":[1]},"unknown":{"deep":[1]}})",
               wagon);
  EXPECT_EQ(ToJson(wagon),
            R"({"name":"plain","length":12.5,"fuel":4,"coupling":{"x":1,"y":9},"wheels":[{"x":5,"y":2}],"sign":"",)"
            R"("stock":{"keys":["a"],"values":[1]},"cargo":null,"_items":8})");
}

TEST(RecordsTest, ObjectsKeepTheClassThatTheTextDoesNotName) {
  TestApp test;
  TypeRegistry::Current().Add<Cargo, Livestock>();
  Wagon wagon;
  auto cows = New<Livestock>();
  cows->animal = "cow";
  wagon.cargo = cows;
  // Without a "type" the present object is read over, so the pointer stays the same and cows sees
  // the new weight.
  FromJsonOver(R"({"cargo":{"weight":5}})", wagon);
  EXPECT_EQ(wagon.cargo, cows);
  EXPECT_EQ(cows->weight, 5);
  // Another class can't be read into the present object, so a new one takes its place, with the
  // default weight 10 and not the 5 read before.
  FromJsonOver(R"({"cargo":{"type":"engine.Cargo"}})", wagon);
  EXPECT_NE(wagon.cargo, cows);
  EXPECT_EQ(wagon.cargo->weight, 10);
}

TEST(RecordsTest, EnumerationsKeepToTheRangeOfTheirType) {
  Track track;
  EXPECT_EQ(ToJson(track), R"({"gauge":200})");
  // Cut down to a byte, 256 would become 0, which is NARROW. The field must stay as it was
  // instead.
  FromJsonOver(R"({"gauge":256})", track);
  EXPECT_EQ(track.gauge, Gauge::BROAD);
}

TEST(RecordsTest, BearsHostileTexts) {
  TestApp test;
  // Far deeper than the 128 levels that JsonLimits allows by default.
  const std::string deep = std::string(100000, '[') + std::string(100000, ']');
  for (const std::string& text :
       {std::string(), std::string("{"), std::string(R"({"name":"x)"), std::string(R"({"name":"\u12)"),
        std::string(R"({"name":"x",})"), std::string("{\"name\":\"a\nb\"}"), std::string(R"({"length":01})"),
        std::string(R"({"length":1e})"), std::string("[1]"), std::string("{} x"), "{\"name\":" + deep + "}"}) {
    Wagon wagon;
    EXPECT_THROW(FromJsonOver(text, wagon), FormatError) << text.substr(0, 40);
    // Some texts hold a good "name" before the mistake, so this also shows that parsing ends
    // before the first field is set.
    EXPECT_EQ(wagon.name, "plain");
  }
  // Numbers that don't fit leave the field alone.
  Wagon wagon;
  // 3000000000 is above the largest int, 2147483647, and 2.5 isn't whole. In the name, the first
  // two escapes form one character of four bytes, and the lone half after them becomes U+FFFD, the
  // replacement character.
  FromJsonOver(R"({"_items":1e99,"coupling":{"x":3000000000,"y":2.5},"wheels":3,"name":"\ud83d\ude82\ud83d"})", wagon);
  EXPECT_EQ(wagon.coupling.x, 1);
  EXPECT_EQ(wagon.coupling.y, 2);
  EXPECT_EQ(wagon.name, "\xF0\x9F\x9A\x82\xEF\xBF\xBD");
}

TEST(TypeTest, ValuesBecomeTextAndBack) {
  // For text fields nothing is decoded: "null" stays a word and quotes stay part of the text.
  for (const char* text : {"", "12", "null", "\"quoted\"", "two words"}) {
    EXPECT_EQ(Value::Parse(TypeOf<std::string>(), text).ToText(), text);
  }
  EXPECT_EQ(Value::Parse(TypeOf<Fuel>(), "oil").ToText(), "OIL");
  EXPECT_EQ(Value::Parse(TypeOf<Point>(), R"({"y":5})").ToText(), R"({"x":1,"y":5})");
  EXPECT_TRUE(Value::Parse(TypeOf<int>(), "1.5").IsEmpty());
}

TEST(TypeTest, CallsOperationsAndFindsClasses) {
  TestApp test;
  TypeRegistry& types = TypeRegistry::Current();
  types.Add<Cargo, Livestock>();
  Wagon wagon;
  // FindOperation takes the pointer by reference and moves it to the base that has the member, so
  // it needs a variable of its own.
  void* object = &wagon;
  const OperationInfo* weigh = TypeInfoOf<Wagon>().FindOperation("Weigh", object);
  const std::vector<Value> arguments{Value::Parse(*weigh->parameters[0].type, "40"),
                                     Value::Parse(*weigh->parameters[1].type, "kg")};
  // 40 from the first argument, 2 for the length of "kg" and 3 from _items.
  EXPECT_EQ(weigh->Invoke(object, arguments).ToText(), "45");
  EXPECT_THROW(weigh->Invoke(object, std::vector{arguments[0]}), ArgumentError);
  EXPECT_EQ(TypeInfoOf<Wagon>().Fields().back().options.Get<std::string>("hint", ""), "how many");
  EXPECT_EQ(types.Find("Freight.Livestock")->ShortName(), "Livestock");
  EXPECT_EQ(types.TypeOfObject(*New<Livestock>()), &TypeInfoOf<Livestock>());
}

}  // namespace
}  // namespace engine
