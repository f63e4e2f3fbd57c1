/*
 * Makes animation graphs readable from authored data and finds names in them that lead nowhere.
 * The Describe functions register the fields that JSON is read into, while a condition is one
 * text, split and put together again with the help of a table of signs. Once a graph is loaded,
 * OnLoad hands what Mistakes found to the content system and changes nothing in the graph.
 * Conditions hold no state: the caller hands in the parameter's present value and IsMet compares
 * it.
 */
#include "engine/motion/AnimatorGraph.h"

#include <algorithm>
#include <charconv>

#include "engine/base/Utf8.h"
#include "engine/content/Content.h"
#include "engine/types/Describe.h"
#include "engine/types/Json.h"

namespace engine {

void AnimatorParameter::Describe(TypeBuilder& type) {
  type.Class<AnimatorParameter>()
      .Field("name", &AnimatorParameter::name)
      .Field("kind", &AnimatorParameter::kind)
      .Field("value", &AnimatorParameter::value);
}

void AnimatorTransition::Describe(TypeBuilder& type) {
  type.Class<AnimatorTransition>()
      .Field("to", &AnimatorTransition::to)
      .Field("when", &AnimatorTransition::when)
      .Field("exitTime", &AnimatorTransition::exitTime)
      .Field("duration", &AnimatorTransition::duration);
}

void AnimatorBehaviour::Describe(TypeBuilder& type) { type.Class<AnimatorBehaviour>(); }

void AnimatorState::Describe(TypeBuilder& type) {
  type.Class<AnimatorState>()
      .Field("name", &AnimatorState::name)
      .Field("clip", &AnimatorState::clip)
      .Field("speed", &AnimatorState::speed)
      .Field("speedParameter", &AnimatorState::speedParameter)
      .Field("offsetParameter", &AnimatorState::offsetParameter)
      .Field("loop", &AnimatorState::loop)
      .Field("transitions", &AnimatorState::transitions)
      .Field("behaviours", &AnimatorState::behaviours);
}

void AnimatorLayer::Describe(TypeBuilder& type) {
  type.Class<AnimatorLayer>()
      .Field("name", &AnimatorLayer::name)
      .Field("states", &AnimatorLayer::states)
      .Field("anyTransitions", &AnimatorLayer::anyTransitions);
}

void AnimatorGraph::Describe(TypeBuilder& type) {
  type.Class<AnimatorGraph>()
      .Base<DataAsset>()
      .Field("parameters", &AnimatorGraph::parameters)
      .Field("layers", &AnimatorGraph::layers);
}

// Goes through each layer in order: first the transitions from any state, then for each state its
// own transitions, and after them its two parameter names. A wrong name that is used twice gives
// two sentences.
std::vector<std::string> AnimatorGraph::Mistakes() const {
  std::vector<std::string> mistakes;
  const auto hasParameter = [&](const std::string& name) {
    return std::any_of(parameters.begin(), parameters.end(), [&](const auto& each) { return each.name == name; });
  };
  for (const AnimatorLayer& layer : layers) {
    // Targets are sought in the same layer only, so a state of that name in another layer doesn't
    // help.
    const auto check = [&](const std::vector<AnimatorTransition>& transitions) {
      for (const AnimatorTransition& transition : transitions) {
        if (std::none_of(layer.states.begin(), layer.states.end(),
                         [&](const AnimatorState& state) { return state.name == transition.to; })) {
          mistakes.push_back("There is no state " + transition.to + ".");
        }
        for (const AnimatorCondition& condition : transition.when) {
          if (!hasParameter(condition.parameter)) {
            mistakes.push_back("There is no parameter " + condition.parameter + ".");
          }
        }
      }
    };
    check(layer.anyTransitions);
    for (const AnimatorState& state : layer.states) {
      check(state.transitions);
      for (const std::string& name : {state.speedParameter, state.offsetParameter}) {
        // An empty name means that the state uses no such parameter.
        if (!name.empty() && !hasParameter(name)) mistakes.push_back("There is no parameter " + name + ".");
      }
    }
  }
  return mistakes;
}

void AnimatorGraph::OnLoad() {
  for (const std::string& mistake : Mistakes()) Content::Current().Tell(*this, mistake);
}

// --- conditions ---

namespace {

// Signs of two characters must stand before those of one. With ">" first, "count >= 2" would be
// cut there and leave "= 2", which is no number. Write looks up its sign here too, so a new Test
// needs a row.
constexpr std::pair<std::string_view, AnimatorCondition::Test> kTests[] = {
    {">=", AnimatorCondition::Test::AtLeast}, {"<=", AnimatorCondition::Test::AtMost},
    {"==", AnimatorCondition::Test::Equal},   {"!=", AnimatorCondition::Test::Different},
    {">", AnimatorCondition::Test::Greater},  {"<", AnimatorCondition::Test::Less}};

}  // namespace

bool AnimatorCondition::IsMet(float now) const noexcept {
  switch (test) {
    case Test::Greater:
      return now > value;
    case Test::Less:
      return now < value;
    case Test::AtLeast:
      return now >= value;
    case Test::AtMost:
      return now <= value;
    case Test::Equal:
      // Compares exactly, which suits whole numbers and truth values; a computed fraction may miss
      // by a hair.
      return now == value;
    case Test::Different:
      return now != value;
  }
  return false;
}

// Without a sign the defaults stay, so "open" means different from 0, and "!open" means equal to
// 0. "speed > 0.5" is cut at the sign into the parameter "speed", Greater and 0.5.
bool ValueTypeFor<AnimatorCondition>::Read(void* value, const JsonValue& from, ReadContext& context) const {
  std::string_view text = Trimmed(from.Text().value_or(""));
  AnimatorCondition condition;
  bool isRight = !text.empty();
  if (text.starts_with('!')) {
    condition.test = AnimatorCondition::Test::Equal;
    text = Trimmed(text.substr(1));
  }
  for (const auto& [sign, test] : kTests) {
    const size_t place = text.find(sign);
    if (place == std::string_view::npos) continue;
    const std::string_view number = Trimmed(text.substr(place + sign.size()));
    const auto [end, error] = std::from_chars(number.data(), number.data() + number.size(), condition.value);
    // The number must reach to the end of the text: "a > 1x" fails as "a >" does.
    isRight = error == std::errc() && end == number.data() + number.size();
    condition.test = test;
    text = Trimmed(text.substr(0, place));
    break;
  }
  condition.parameter = text;
  // Text that is empty, a lone "!" and "> 1" all end here for want of a name. The target is
  // written only after this check, so a failure leaves it as it was.
  if (!isRight || text.empty()) {
    context.Problem(from, "This is no condition.");
    return false;
  }
  *static_cast<AnimatorCondition*>(value) = std::move(condition);
  return true;
}

// Writes the long form with sign and number even for a condition that was authored as a bare name;
// Read takes it back to the same test.
void ValueTypeFor<AnimatorCondition>::Write(const void* value, JsonWriter& to) const {
  const auto& condition = *static_cast<const AnimatorCondition*>(value);
  const auto sign = std::find_if(std::begin(kTests), std::end(kTests),
                                 [&](const auto& entry) { return entry.second == condition.test; });
  to.Text(condition.parameter + " " + std::string(sign->first) + " " + TypeOf<float>().ToText(&condition.value));
}

}  // namespace engine
