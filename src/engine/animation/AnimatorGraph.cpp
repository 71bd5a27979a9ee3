/*
 * Compiles the authored parameters, states and transitions into nodes and steps that refer to each
 * other by index instead of by name. OnAfterDeserialize drives this in a fixed order: the
 * parameters first, as conditions are resolved against them, then the generated states, then the
 * nodes, and the steps last, as they need the final index of their target. It works on copies of
 * the states and transitions, so the authored lists stay as they were and compiling can be
 * repeated. Content that does not fit together throws ContentError.
 */
#include "engine/animation/AnimatorGraph.h"

#include <fmt/format.h>

#include <algorithm>
#include <cctype>

#include "engine/animation/NameHash.h"
#include "engine/content/ContentReader.h"
#include "engine/content/FileForm.h"
#include "foundation/text/Letters.h"
#include "foundation/text/Numbers.h"
#include "foundation/text/String_Extension.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE_ENUM(ParameterKind) {
  QORV_MEMBERS(ParameterKind, Bool, Int, Float, Trigger);
}

QORV_DESCRIBE_STRUCT(AnimatorGraph::State) {
  type.Namespace("Engine");
  type.In<AnimatorGraph>();
  QORV_FIELDS(name, clip, speed, loop);
}
QORV_DESCRIBE_STRUCT(AnimatorGraph::Entry) {
  type.Namespace("Engine");
  type.In<AnimatorGraph>();
  QORV_FIELDS(from, to, when, share, fade, after, call, with, events);
}
QORV_DESCRIBE(AnimatorGraph) {
  type.Namespace("Engine");
  type.With(New<FileForm>(".graph", [](const ContentFile& a_file) { return ReadAssetFile(a_file, StaticType()); }));
  QORV_FIELDS(parameters, states, transitions);
  QORV_METHODS(OnAfterDeserialize);
}

Ref<AnimatorGraph> AnimatorGraph::FromText(std::string a_text) {
  return As<AnimatorGraph>(ReadAssetFile({"a graph", "", std::move(a_text)}, StaticType()));
}

namespace {

// The sign and the number are views, not copies, so they must be used while the text that was
// split still exists.
struct ConditionText {
  std::string name;
  std::string_view sign;  // "", "!", ">", "<" or "="
  std::string_view number;
};

std::vector<ConditionText> SplitConditions(std::string_view a_text) {
  std::vector<ConditionText> conditions;
  for (std::string_view part : String_Extension::Split(a_text, ",")) {
    part = Trim(part);
    if (part.empty()) continue;
    // Without a sign this is the length of the part, so the whole part becomes the name and the
    // rest stays empty. "Tier > 1" has its sign at 5 and gives "Tier", ">" and "1". "!bShow" has
    // it at 0 and gives "bShow" and "!".
    const size_t sign = std::min(part.find_first_of("!<>="), part.size());
    if (sign == 0) {
      conditions.push_back({std::string(Trim(part.substr(1))), part.substr(0, 1), {}});
    } else {
      conditions.push_back({std::string(Trim(part.substr(0, sign))), part.substr(sign, 1),
                            Trim(part.substr(std::min(sign + 1, part.size())))});
    }
  }
  return conditions;
}

// Tells whether the transition gets a generated state. Setting only "after" creates none.
bool IsStandIn(const AnimatorGraph::Entry& a_entry) {
  return !a_entry.call.empty() || !a_entry.events.empty();
}

bool IsTriggered(const std::vector<AnimatorGraph::Condition>& a_conditions) {
  using Condition = AnimatorGraph::Condition;
  return std::ranges::any_of(a_conditions, [](const Condition& a) { return a.test == Condition::Triggered; });
}

size_t FindState(const std::vector<AnimatorGraph::State>& a_states, const std::string& a_name) {
  const auto found = std::ranges::find(a_states, a_name, &AnimatorGraph::State::name);
  if (found == a_states.end()) throw ContentError("there is no state " + a_name);
  return static_cast<size_t>(found - a_states.begin());
}

}  // namespace

void AnimatorGraph::OnAfterDeserialize() {
  m_parameters.clear();
  m_nodes.clear();
  for (const auto& [name, value] : parameters) {
    AtPlace("parameters." + name, [&, &name = name, &value = value] {
      // The stored type decides the kind, and the value becomes the initial one. The text
      // "trigger" declares a trigger that starts unset.
      if (const bool* isOn = value.Get<bool>()) {
        AddParameter(name, ParameterKind::Bool, *isOn);
      } else if (const int32_t* whole = value.Get<int32_t>()) {
        AddParameter(name, ParameterKind::Int, *whole);
      } else if (const float* number = value.Get<float>()) {
        AddParameter(name, ParameterKind::Float, *number);
      } else if (value == Value("trigger")) {
        AddParameter(name, ParameterKind::Trigger, 0);
      } else {
        throw ContentError(R"(expected true, false, a number or "trigger")");
      }
    });
  }
  // Must come before the first ReadConditions, which expects every name to be declared.
  DeclareConditionParameters();

  std::vector<State> all = states;
  std::vector<Entry> entries = transitions;
  // Added before the generated states, so that the first node has no clip and calls no events.
  // Generated states are appended, which also keeps the first authored state at index 0.
  if (all.empty()) all.push_back({"Start", nullptr});
  for (Entry& entry : entries) {
    if (IsStandIn(entry)) AddGeneratedState(entry, all);
  }
  for (const State& state : all) {
    if (state.clip && state.clip->Name().empty()) state.clip->SetName(state.name);
    // A length of 0 is stored as 1 in the node, because positions are measured in multiples of the
    // length.
    const double length = state.clip ? state.clip->length : 0;
    m_nodes.push_back({HashName(state.name),
                       HashName("0." + state.name),
                       state.clip,
                       std::clamp(state.speed, 0.0f, c_highestSpeed),
                       state.loop,
                       {},
                       length > 0 ? length : 1});
  }
  auto forEach = [&](auto a_do) {
    for (size_t i = 0; i < entries.size(); ++i) {
      AtPlace(fmt::format("transitions[{}]", i), [&] { a_do(entries[i]); });
    }
  };
  // This needs a pass of its own: AddSteps reads mustFinish of all nodes, including those whose
  // transition comes later in the file.
  forEach([&](const Entry& a_entry) {
    const bool isBegun = IsStandIn(a_entry) && IsTriggered(ReadConditions(a_entry.when));
    if (isBegun) m_nodes[FindState(all, a_entry.to)].mustFinish = true;
  });
  forEach([&](const Entry& a_entry) { AddSteps(a_entry, all); });
}

void AnimatorGraph::AddParameter(const std::string& a_name, ParameterKind a_kind, double a_initial) {
  m_parameters.push_back({a_name, HashName(a_name), a_kind, a_initial});
}

// Declares the parameters that are not listed. Their kind follows from the conditions: "!name" makes a Bool, a
// comparison makes a number, anything else a Trigger.
void AnimatorGraph::DeclareConditionParameters() {
  std::map<std::string, ParameterKind> found;
  for (const Entry& entry : transitions) {
    for (const ConditionText& condition : SplitConditions(entry.when)) {
      // A plain name never changes a kind that was found before, so "bShow" in one transition and
      // "!bShow" in another make a Bool in either order. "Tier > 1" makes an Int, "Tier > 1.5" a
      // Float.
      ParameterKind& kind = found.emplace(condition.name, ParameterKind::Trigger).first->second;
      if (condition.sign == "!") kind = ParameterKind::Bool;
      if (!condition.number.empty()) {
        kind = condition.number.find('.') == condition.number.npos ? ParameterKind::Int : ParameterKind::Float;
      }
    }
  }
  for (const auto& [name, kind] : found) {
    // A listed parameter keeps its declared kind. ReadConditions checks later whether the
    // conditions fit it.
    if (std::ranges::find(m_parameters, name, &Parameter::name) != m_parameters.end()) continue;
    // Without this check, conditions that are not separated by commas would become one trigger that is never set.
    const auto isPart = [](char a_letter) { return a_letter == '_' || std::isalnum(static_cast<uint8_t>(a_letter)); };
    if (!std::ranges::all_of(name, isPart)) throw ContentError(fmt::format("there is no parameter \"{}\"", name));
    AddParameter(name, kind, 0);
  }
}

// Adds a state whose clip calls the events of the transition that leads to it.
void AnimatorGraph::AddGeneratedState(Entry& a_entry, std::vector<State>& a_states) {
  const Ref<Clip> clip = New<Clip>();
  clip->length = a_entry.after;
  clip->events = a_entry.events;
  // The call is appended last and the sort is stable, so it follows events of the same time. With
  // events at 0 and 0.5 and "after" 0.2, it comes between them, and the clip is extended to 0.5
  // seconds.
  if (!a_entry.call.empty()) clip->events.push_back({a_entry.after, a_entry.call, a_entry.with});
  clip->OnAfterDeserialize();

  // Names must be unique, as FindState returns the first match. If two transitions have only the
  // condition "tExit", their states become "tExit" and "tExit'", and "from": "tExit" means the
  // first.
  std::string name = a_entry.to.empty() ? a_entry.when : a_entry.to;
  while (std::ranges::find(a_states, name, &State::name) != a_states.end()) name += "'";
  clip->SetName(name);
  a_states.push_back({name, clip});
  a_entry.to = name;
}

// Called in file order and only appends, so the steps of each node keep that order, including the
// ones from any state.
void AnimatorGraph::AddSteps(const Entry& a_entry, const std::vector<State>& a_states) {
  const Step step{FindState(a_states, a_entry.to), a_entry.share, a_entry.fade, ReadConditions(a_entry.when)};
  if (!a_entry.from.empty()) {
    m_nodes[FindState(a_states, a_entry.from)].steps.push_back(step);
    return;
  }
  // A transition from any state. It leads from its target to itself only if it has a trigger, as it would repeat
  // forever otherwise.
  const bool isTriggered = IsTriggered(step.conditions);
  for (size_t i = 0; i < m_nodes.size(); ++i) {
    Node& node = m_nodes[i];
    if (i == step.to && !isTriggered) continue;
    node.steps.push_back(step);
    // Raises the earliest position to the end of the clip: with "after" 0.2, a share of 0 becomes
    // 1, which is 0.2 seconds, while 2.5 stays. A clip of length 0 is left out, because its node
    // has length 1 and the step would wait a full second.
    const bool isWaiting = node.mustFinish && !isTriggered && node.clip->length > 0;
    if (isWaiting) node.steps.back().share = std::max(step.share, 1.0f);
  }
}

std::vector<AnimatorGraph::Condition> AnimatorGraph::ReadConditions(const std::string& a_text) const {
  std::vector<Condition> conditions;
  for (const auto& [name, sign, number] : SplitConditions(a_text)) {
    // The result is used without a check for the end, since DeclareConditionParameters has added
    // each name that was not listed.
    const auto parameter = std::ranges::find(m_parameters, name, &Parameter::name);
    const bool isNumber = parameter->kind == ParameterKind::Int || parameter->kind == ParameterKind::Float;
    if (sign == "!" && parameter->kind != ParameterKind::Bool) throw ContentError(name + " is not declared as a bool");
    if (!sign.empty() && sign != "!" && !isNumber) throw ContentError(name + " is not declared as a number");
    Condition condition{static_cast<size_t>(parameter - m_parameters.begin()), Condition::Is, 0};
    if (sign == "!") {
      condition.test = Condition::IsNot;
    } else if (!sign.empty()) {
      condition.test = sign == ">" ? Condition::Greater : sign == "<" ? Condition::Less : Condition::Equal;
      if (!TryParse(number, condition.value)) throw ContentError(fmt::format("{} is not compared with a number", name));
    } else if (parameter->kind == ParameterKind::Trigger) {
      condition.test = Condition::Triggered;
    }
    conditions.push_back(condition);
  }
  return conditions;
}

}  // namespace qorv
