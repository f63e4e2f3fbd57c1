/*
 * Pins down how JSONNode reads, writes, converts, compares and changes trees, mostly by comparing
 * the compact text of a tree with the expected one. Tables of cases cover the lenient parser, its
 * errors and the placeholders for missing items; the other tests go step by step, so their later
 * lines build on the changes made before. The nodes are mostly const, which doesn't stop changes,
 * since a handle's constness doesn't reach the node it shares.
 */
#include "core/json/JSONNode.h"

#include <gtest/gtest.h>

#include <cmath>
#include <functional>

#include "engine/base/Error.h"
#include "engine/base/Testing.h"

namespace vantor {
namespace {

// Null members, members with empty text and empty names are dropped, while an array keeps empty
// texts. A repeated name keeps its first place and takes the last value. Spaces outside quotes
// vanish, so 1 2 reads as 12. Where brackets stay open, the innermost open container is the
// answer, without a last value that no comma or bracket ended: {"a":[1,2 gives [1].
TEST(JSONNodeTest, ReadsLenientText) {
  struct {
    const char* text;
    const char* read;  // compact, "none" for no node
  } const cases[] = {
      {R"({"a":1,"b":"x","c":true,"d":null,"e":""})", R"({"a":1,"b":"x","c":true})"},
      {R"([1,null,"",2])", R"([1,"",2])"},
      {R"({"a":1,"b":2,"a":3,"":4})", R"({"a":3,"b":2})"},
      {"{ \"a\" : [ 1 , { \"b\" : [ ] } ] }\n", R"({"a":[1,{"b":[]}]})"},
      // Unquoted words, numbers and truth values
      {"{a:hello world,b:1e3,c:\"1e3\",d:TRUE,e:Null,f:-.5,g:1 2}",
       R"({"a":"helloworld","b":1000,"c":"1e3","d":true,"f":-0.5,"g":12})"},
      {R"([tr"ue",ab"c d"e])", R"(["true","abc de"])"},
      // No container
      {"", "none"},
      {"3", "none"},
      {"true", "none"},
      {"\"text\"", "none"},
      // Brackets of the wrong kind, open ends, what follows the root
      {R"({"a":[1,2},"b":3})", R"({"a":[1,2],"b":3})"},
      {R"({"a":[1,2)", "[1]"},
      {"[1]2", "[1]"},
      {"[1]2,", "[1,2]"},
      // Escapes, line breaks in texts
      {R"(["\t\n\"\\\/\q\u00e4\u20AC\ud83d\ude00"])", "[\"\\t\\n\\\"\\\\/qä€😀\"]"},
      {R"(["\ud83d\u0041\ude00"])", "[\"\uFFFDA\uFFFD\"]"},
      {"[\"a\r\nb\tc\"]", R"(["ab\tc"])"},
      {R"([a\"b\äc])", R"(["abc"])"},
      {"{\"\xC3(\":\"\xF0\x9F\x98\"}", "{\"\uFFFD(\":\"\uFFFD\uFFFD\uFFFD\"}"},
      // A document that was stored as a text
      {R"("{\"a\":\"x, \\\"y\\\" 1\"}")", R"({"a":"x, \"y\" 1"})"},
      {R"("{"a":"x y"}")", R"({"a":"x y"})"},
      {R"("[1,2]")", "[1,2]"},
  };
  for (const auto& [text, read] : cases) {
    const JSONNode node = JSONNode::Parse(text);
    EXPECT_EQ(node == nullptr ? "none" : node.ToString(), read) << text;
  }
}

TEST(JSONNodeTest, RefusesBrokenText) {
  const std::pair<std::string, const char*> cases[] = {
      {"{}}", "JSON Parse: Too many closing brackets"},
      {R"({"a":"b)", "JSON Parse: Quotation marks seems to be messed up."},
      {"[\"\\", "An escape has no end."},
      {"[\\", "An escape has no end."},
      {R"(["\u12"])", "An escape has no four digits."},
      {R"(["\u+123"])", "An escape has no four digits."},
      {"3,", "A value stands outside of every container."},
      {std::string(1'000'000, '['), "Too many nested containers."},
      {std::string(JSONNode::kMaxTextSize + 1, ' '), "The text is too long."},
  };
  for (const auto& [text, message] : cases) {
    try {
      JSONNode::Parse(text);
      // Shortened because some of the texts are huge, one of them a byte over 64 MiB.
      ADD_FAILURE() << text.substr(0, 20);
    } catch (const engine::FormatError& error) {
      EXPECT_NE(error.Message().find(message), std::string::npos) << error.Message();
    }
  }
}

// Whatever is cut off or overwritten, reading ends with a tree or an error.
TEST(JSONNodeTest, BearsDamagedText) {
  const std::string text = R"({"a":[1,"x\u00e4\ud83d\ude00\n",{"b":true}],"c":"{\"d\":1}","e":-1.5e3})";
  // The characters that steer the parser, and two bytes that can't stand alone in UTF-8.
  const std::string damages = "\"\\[]{}:,\x80\xFF";
  for (size_t i = 0; i < text.size(); ++i) {
    // The zero byte is appended here because a literal with one inside would end there when turned
    // into a string.
    for (const char damage : damages + '\0') {
      std::string damaged = text;
      damaged[i] = damage;
      // The damaged text as a whole, its head that ends with the damage, and its tail that starts
      // with it.
      for (const std::string& tried : {damaged, damaged.substr(0, i + 1), damaged.substr(i)}) {
        try {
          const JSONNode node = JSONNode::Parse(tried);
          // What was read must survive writing and reading again. It is compared with a clone
          // because Clone, like Parse, leaves out members with empty text.
          if (node != nullptr) EXPECT_EQ(JSONNode::Parse(node.ToString()).ToString(), node.Clone().ToString()) << tried;
        } catch (const engine::FormatError&) {
        }
      }
    }
  }
}

TEST(JSONNodeTest, WritesText) {
  const JSONObject object{
      {"a", JSONArray{1, 2}}, {"b", "\t\"\x01ü"}, {"c", JSONObject{{"d", false}}}, {"e", JSONArray()}};
  EXPECT_EQ(object.ToString(), "{\"a\":[1,2],\"b\":\"\\t\\\"\x01ü\",\"c\":{\"d\":false},\"e\":[]}");
  // The flag belongs to the shared node, so setting it through this temporary item shows in the
  // indented text below: "a" stays on one line while the empty "e" takes two.
  object["a"].SetInline(true);
  object.Remove("b");
  EXPECT_EQ(object.ToString(2), "{\n  \"a\" : [1,2],\n  \"c\" : {\n    \"d\" : false\n  },\n  \"e\" : [\n  ]\n}");

  // Large and small numbers switch to an exponent of at least two digits, and 0.1 + 0.2 needs all
  // its 17 digits to be read back as the same double. JSON has no infinity or NaN, so these become
  // null.
  const std::pair<double, const char*> numbers[] = {{3, "3"},
                                                    {-1, "-1"},
                                                    {0.5, "0.5"},
                                                    {1e20, "1E+20"},
                                                    {1e15, "1000000000000000"},
                                                    {1e-7, "1E-07"},
                                                    {0.1 + 0.2, "0.30000000000000004"},
                                                    {INFINITY, "null"},
                                                    {NAN, "null"}};
  for (const auto& [number, text] : numbers) EXPECT_EQ(JSONNode(number).ToString(), text);
}

TEST(JSONNodeTest, ReadsAndWritesValuesByKind) {
  // Needed before the failing SetValue below, whose error is looked up in its log.
  engine::TestApp test;
  // AsBool judges by text: the number 0 is true, since "0" is neither empty nor false, but null is
  // false although its text is "null". Spaces around a number don't hinder AsDouble and stay in
  // the text.
  struct {
    JSONNode node;
    std::string text;
    double number;
    bool truth;
  } const cases[] = {
      {"yes", "yes", 0, true},
      {"False", "False", 0, false},
      {"", "", 0, false},
      {" -1.5e1 ", " -1.5e1 ", -15, true},
      {0, "0", 0, true},
      {true, "true", 0, true},
      {JSONNull(), "null", 0, false},
      {nullptr, "", 0, false},
      {JSONObject{{"a", 1}}, R"({"a":1})", 0, true},
      {JSONArray{}, "[]", 0, true},
  };
  for (const auto& [node, text, number, truth] : cases) {
    EXPECT_EQ(node.AsString(), text);
    EXPECT_EQ(node.AsDouble(), number) << text;
    EXPECT_EQ(node.AsBool(), truth) << text;
  }

  const JSONNode number = 1.5, text = "a", truth = true;
  number.SetValue(" 2.5 ");
  EXPECT_EQ(number, 2.5);
  number.SetValue("two");
  EXPECT_EQ(number, 2.5);
  EXPECT_TRUE(
      test.Logged("[JSONNumber] Failed to set Value to two, can't be parsed as double!", engine::LogKind::Error));
  // A text stays a text, so this gives "3" and not the number 3.
  text.SetAsInt(3);
  EXPECT_EQ(text, "3");
  truth.SetValue("FALSE");
  // A truth value ignores a number, so the FALSE set before stays.
  truth.SetAsInt(1);
  EXPECT_EQ(truth, false);

  // Numbers are held as doubles, which beyond 2^53 can't hold odd integers: 2^53 + 1 becomes 2^53.
  // AsInt cuts off fractions and keeps the low 32 bits, so 2^32 - 1 gives -1, while AsLong stops
  // at its largest value.
  EXPECT_EQ(JSONNode(9007199254740993).AsLong(), 9007199254740992);
  EXPECT_EQ(JSONNode(-2.9).AsInt(), -2);
  EXPECT_EQ(JSONNode(4294967295.0).AsInt(), -1);
  EXPECT_EQ(JSONNode(1e300).AsLong(), INT64_MAX);
  EXPECT_EQ(JSONNode(NAN).AsLong(), 0);
}

TEST(JSONNodeTest, MissingItemsComeIntoBeing) {
  // Each case gives the text expected after its change to {"list":[1]}. Position 7 of that list is
  // appended as its second element, and asking the number 1 for a member makes nothing.
  const std::pair<const char*, std::function<void(const JSONNode&)>> cases[] = {
      // Looking leaves everything as it is.
      {R"({"list":[1]})", [](auto& body) { EXPECT_EQ(body["a"].Value(), ""); }},
      {R"({"list":[1]})", [](auto& body) { EXPECT_EQ(body["a"]["b"][3].template To<int>(), 0); }},
      {R"({"list":[1]})", [](auto& body) { EXPECT_EQ(body["a"], nullptr); }},
      {R"({"list":[1]})", [](auto& body) { EXPECT_EQ(body["list"][0]["x"].AsInt(), 0); }},
      // Reading a plain value or a container makes it.
      {R"({"list":[1],"a":0})", [](auto& body) { EXPECT_EQ(body["a"].AsInt(), 0); }},
      {R"({"list":[1],"a":{"b":false}})", [](auto& body) { EXPECT_FALSE(body["a"]["b"].AsBool()); }},
      {R"({"list":[1,0]})", [](auto& body) { EXPECT_EQ(body["list"][7].AsDouble(), 0); }},
      {R"({"list":[1],"a":[2]})", [](auto& body) { body["a"].AsArray().Add(2); }},
      // So does writing.
      {R"({"list":[1],"a":{"b":[5]}})", [](auto& body) { body["a"]["b"][9] = 5; }},
      {R"({"list":[1],"a":{"b":5}})", [](auto& body) { body["a"].Add("b", 5); }},
      {R"({"list":[1],"a":7})", [](auto& body) { body["a"].SetAsLong(7); }},
      {R"({"list":[1]})", [](auto& body) { body["a"].SetAsString("x"); }},
      // A placeholder does it once.
      {R"({"list":[1],"a":{"b":1}})",
       [](auto& body) {
         // The first write makes "a" and puts "b" into it. The handle itself stays a placeholder
         // equal to nullptr, and the write of "c" is lost, so ask the parent for the item again
         // after writing.
         const JSONNode place = body["a"];
         place["b"] = 1;
         place["c"] = 2;
         EXPECT_EQ(place, nullptr);
       }},
  };
  for (const auto& [after, change] : cases) {
    const JSONNode body = JSONNode::Parse(R"({"list":[1]})");
    change(body);
    EXPECT_EQ(body.ToString(), after);
  }
}

TEST(JSONNodeTest, WritesItems) {
  // Leaves just a and b: c has empty text, the next has no name, and d is null.
  const JSONObject object{{"a", 1}, {"b", 2}, {"c", ""}, {"", 3}, {"d", nullptr}};
  EXPECT_EQ(object.ToString(), R"({"a":1,"b":2})");
  object["a"] = "x";
  object["a"] = JSONNull();
  object["c"] = "";
  // Both members now share one node. Setting "a" to empty text below leaves "d" at "x", because
  // assigning puts another node in the place and doesn't alter the old one.
  object["d"] = object["a"];
  // Positions follow the order of members, so 1 is "b". Position 9 is ignored, as an object has no
  // name to append under.
  object[1] = false;
  object[9] = 1;
  EXPECT_EQ(object.ToString(), R"({"a":"x","b":false,"d":"x"})");
  object["a"] = "";
  EXPECT_EQ(object.ToString(), R"({"a":"","b":false,"d":"x"})");
  // An existing member may be set to empty text, but the clone adds its members anew and so drops
  // "a".
  EXPECT_EQ(object.Clone().ToString(), R"({"b":false,"d":"x"})");

  const JSONArray array{1, nullptr, "", 2};
  array[0] = 3;
  array[0] = nullptr;
  array[5] = 4;
  // An array pays no heed to the name and appends.
  array["key"] = 5;
  EXPECT_EQ(array.ToString(), R"([3,"",2,4,5])");
}

TEST(JSONNodeTest, RemovesItems) {
  const JSONNode truth = true;
  const JSONObject object{{"a", 1}, {"b", "x"}, {"c", truth}, {"d", 1}};
  EXPECT_EQ(object.Remove("none"), nullptr);
  EXPECT_EQ(object.Remove("b"), "x");
  // Truth values are found by identity and numbers by value. JSONNode(1) therefore takes out the
  // first member equal to 1, "a", and leaves "d"; a plain int such as 7 is a position.
  EXPECT_EQ(object.Remove(JSONNode(true)), nullptr);  // another truth value
  EXPECT_EQ(object.Remove(truth), true);
  EXPECT_EQ(object.Remove(JSONNode(1)), 1);
  EXPECT_EQ(object.Remove(7), nullptr);
  EXPECT_EQ(object.ToString(), R"({"d":1})");

  const JSONArray array{1, "x", 1};
  EXPECT_TRUE(array.Contains("x"));
  EXPECT_EQ(array.Remove(JSONNode(1)), 1);
  EXPECT_EQ(array.Remove(-1), nullptr);
  EXPECT_EQ(array.Remove(0), "x");
  EXPECT_EQ(array.ToString(), "[1]");
}

TEST(JSONNodeTest, ComparesNumbersAndTextsByValue) {
  const JSONNode three = 3, truth = true;
  EXPECT_EQ(three, 3);
  EXPECT_EQ(three, 3.0);
  EXPECT_EQ(three, JSONNode(3));
  EXPECT_NE(three, "3");
  EXPECT_EQ(JSONNode("x"), std::string("x"));
  EXPECT_EQ(truth, true);
  // A copied handle is the same node and so equal, while a new true is another node.
  EXPECT_EQ(truth, JSONNode(truth));
  EXPECT_NE(truth, JSONNode(true));
  EXPECT_NE(JSONArray{}, JSONArray{});
  EXPECT_EQ(JSONNull(), nullptr);
  EXPECT_EQ(JSONNode(), JSONNull());
  EXPECT_NE(three, JSONNode());
}

TEST(JSONNodeTest, HandlesShareTheirNode) {
  const JSONObject object{{"a", JSONObject{{"b", 1}}}};
  // The clone is taken before the change, so it keeps 1 while the object sees 2 through inner.
  const JSONNode inner = object["a"], copy = object.Clone();
  inner["b"].SetAsInt(2);
  EXPECT_EQ(object["a"]["b"], 2);
  EXPECT_EQ(copy["a"]["b"], 1);
}

TEST(JSONNodeTest, KeepsTheOrderOfManyMembers) {
  const JSONObject object;
  std::vector<std::string> keys;
  for (int i = 0; i < 1000; ++i) {
    // As 7919 and 1000 share no factor, each of key0 to key999 comes up once, in a scattered
    // order.
    keys.push_back("key" + std::to_string(i * 7919 % 1000));
    object.Add(keys.back(), i);
  }
  // Later members move up by one, key7 from position 753 to 752, and must still be found by name.
  object.Remove(500);
  keys.erase(keys.begin() + 500);
  object["key0"] = -1;
  EXPECT_EQ(object.Keys(), keys);
  EXPECT_EQ(object["key0"], -1);
  EXPECT_EQ(object["key7"], 753);  // 753 * 7919 ends with 007
  EXPECT_FALSE(object.Has("key1000"));
}

TEST(JSONNodeTest, ItemsCanChangeWhileTheyAreWalked) {
  const JSONObject object{{"a", 1}, {"a long key that needs memory", 2}, {"c", 3}};
  std::string seen;
  for (const auto& [key, value] : object) {
    // Removing "a" moves the long key to position 0, which the walk has passed, so it is skipped
    // and "c" comes next. The walk ends by the current count, so the members added on the way are
    // visited too.
    if (value == 1) object.Remove("a");
    if (object.Count() < 5) object["missing" + std::to_string(object.Count())].AsInt();
    seen += key + "=" + value.Value() + " ";
  }
  EXPECT_EQ(seen, "a=1 c=3 missing2=0 missing3=0 missing4=0 ");
}

TEST(JSONNodeTest, DeepTreesNeedNoDeepStack) {
  JSONNode deep = JSONArray{1};
  // deep must be a JSONNode: braces around a JSONArray would give that same array and nothing
  // would be nested.
  for (int i = 0; i < 200'000; ++i) deep = JSONArray{deep};
  EXPECT_THROW(deep.ToString(), engine::InvalidOperationError);
  EXPECT_THROW(deep.Clone(), engine::InvalidOperationError);

  const JSONObject root;
  JSONNode missing = root["a"];
  for (int i = 0; i < 200'000; ++i) missing = missing["a"];
  // One write makes the whole chain of missing objects, of which the root gains a single member.
  missing.SetAsInt(1);
  EXPECT_EQ(root.Count(), 1);

  // Exactly kMaxDepth levels are still allowed in reading, cloning and writing.
  const std::string deepest = std::string(JSONNode::kMaxDepth, '[') + std::string(JSONNode::kMaxDepth, ']');
  EXPECT_EQ(JSONNode::Parse(deepest).Clone().ToString(), deepest);
}

}  // namespace
}  // namespace vantor
