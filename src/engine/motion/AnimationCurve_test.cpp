/*
 * Checks curves and gradients through the JSON that people write. Read and Written go through the
 * type system, and Problems gathers the messages instead of reporting them, so that a test can
 * count the mistakes told.
 */
#include "engine/motion/AnimationCurve.h"

#include <gtest/gtest.h>

#include "engine/motion/Gradient.h"
#include "engine/types/Json.h"

namespace engine {
namespace {

class Problems : public ReadContext {
 public:
  void Problem(const JsonValue&, const std::string& message) override { told.push_back(message); }
  std::vector<std::string> told;
};

template <class T>
T Read(const std::string& json, Problems& problems) {
  T value;
  TypeOf<T>().Read(&value, JsonDocument(json).Root(), problems);
  return value;
}

template <class T>
std::string Written(const T& value) {
  JsonWriter writer;
  TypeOf<T>().Write(&value, writer);
  return writer.TakeResult();
}

TEST(AnimationCurveTest, ReadsWhatPeopleWrite) {
  struct Case {
    const char* json;
    std::vector<std::pair<float, float>> values;  // time, value
  };
  // 0.981 comes from a tangent of 1 at the first key and a flat one at the middle: at 0.9 that is
  // 0.972 + 0.009. With keys at 1 and 2, Loop takes 2.25 to 1.25, which gives 0.25.
  const Case cases[] = {
      {R"("Linear")", {{-1, 0}, {0.25f, 0.25f}, {2, 1}}},
      {R"("EaseInOut")", {{0.25f, 0.15625f}, {0.5f, 0.5f}}},
      {"0.7", {{-1, 0.7f}, {5, 0.7f}}},
      {"[[0, 1], [2, 5]]", {{0.5f, 2}, {1.5f, 4}}},
      {"[[0, 0], [1, 1], [2, 0]]", {{0.9f, 0.981f}, {1, 1}, {1.1f, 0.981f}}},  // not beyond the middle key
      {"[[0, 0, 0], [1, 1, 0, null], [2, 5]]", {{0.25f, 0.15625f}, {1.9f, 1}, {2, 5}}},
      {R"({"keys": [[1, 0], [2, 1]], "before": "PingPong", "after": "Loop"})",
       {{0.8f, 0.2f}, {2.25f, 0.25f}, {4.5f, 0.5f}}},
      {"[]", {{1, 0}}},
  };
  for (const Case& each : cases) {
    Problems problems;
    const auto curve = Read<AnimationCurve>(each.json, problems);
    for (const auto& [time, value] : each.values) EXPECT_NEAR(curve.Evaluate(time), value, 1e-5) << each.json << time;
    EXPECT_TRUE(problems.told.empty()) << each.json;
    // Curves compare by keys, tangents and modes, so this fails when writing loses a tangent, even
    // where the sampled values agree.
    EXPECT_EQ(Read<AnimationCurve>(Written(curve), problems), curve) << each.json;
  }
  // An unknown name, an object without keys, a key without a value, times out of order, a time
  // that is text, and a bare true: each tells one problem and leaves the curve empty.
  for (const char* wrong : {R"("Round")", "{}", "[[0]]", "[[1, 0], [0, 1]]", R"([["a", 1]])", "true"}) {
    Problems problems;
    EXPECT_EQ(Read<AnimationCurve>(wrong, problems), AnimationCurve());
    EXPECT_EQ(problems.told.size(), 1u) << wrong;
  }
}

TEST(AnimationCurveTest, SmoothTangentsAreTheMeanOfBothSides) {
  // The constructor sorts the keys to 1, 2 and 4, so the slopes are -0.5 and -0.25 / 2 = -0.125.
  AnimationCurve curve({{2, 0.5f, 0, 0}, {1, 1, 0, 0}, {4, 0.25f, 0, 0}});
  curve.SmoothTangents();
  EXPECT_FLOAT_EQ(curve.Keys()[1].inTangent, (-0.5f - 0.125f) / 2);
  EXPECT_FLOAT_EQ(curve.Keys()[0].outTangent, -0.5f);
  EXPECT_FLOAT_EQ(curve.Keys()[2].inTangent, -0.125f);
}

TEST(GradientTest, BlendsColoursAndAlphas) {
  Problems problems;
  // Colours without places lie at 0, 0.5 and 1, so 0.25 is halfway between the first two. The last
  // has alpha 0, which gives 0.5 at 0.75.
  const auto evenly = Read<Gradient>(R"(["#FF0000", "#00FF00", "#0000FF00"])", problems);
  EXPECT_EQ(evenly.Evaluate(0.25f), (Color{0.5f, 0.5f, 0, 1}));
  EXPECT_EQ(evenly.Evaluate(0.75f), (Color{0, 0.5f, 0.5f, 0.5f}));
  EXPECT_EQ(Read<Gradient>(Written(evenly), problems), evenly);
  const auto placed = Read<Gradient>(R"([[0.5, "#FF0000"], [1, "#0000FF"]])", problems);
  EXPECT_EQ(placed.Evaluate(0), (Color{1, 0, 0, 1}));
  EXPECT_EQ(placed.Evaluate(0.75f), (Color{0.5f, 0, 0.5f, 1}));
  // Colours and alphas have keys of their own here, and the single alpha at 0 still holds at 0.5.
  const auto parted = Read<Gradient>(R"({"colors": [[0, "#FF0000"], [1, "#0000FF"]], "alphas": [[0, 0.5]]})", problems);
  EXPECT_EQ(parted.Evaluate(0.5f), (Color{0.5f, 0, 0.5f, 0.5f}));
  EXPECT_EQ(Gradient().Evaluate(0.5f), kWhite);
  EXPECT_TRUE(problems.told.empty());
  Read<Gradient>(R"([[0.5, "red"]])", problems);
  Read<Gradient>("1", problems);
  EXPECT_EQ(problems.told.size(), 2u);
}

}  // namespace
}  // namespace engine
