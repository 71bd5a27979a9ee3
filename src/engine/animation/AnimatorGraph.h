// What an Animator can do: states that play clips, and the transitions between them. A `.graph` file, or written where
// it is used:
//
//   { "parameters": {"bMoving": false, "Tier": 0, "Attack": "trigger"},
//     "states": [{"name": "Idle", "clip": "@Clips/Idle", "loop": true}, {"name": "Run", "clip": "@Clips/Run"}],
//     "transitions": [{"from": "Idle", "to": "Run", "when": "bMoving, Tier > 1", "fade": 0.2},
//                     {"from": "Run", "to": "Idle", "when": "!bMoving", "share": 0.9}] }
//
// Conditions: "name" a switch that is on, or a trigger; "!name"; "name > 2", "<", "=". All of them must hold. Of
// several transitions the first in the file is taken. Parameters that are not listed follow from the conditions.
//
// A screen that has no looks yet needs only the calls that its clips will make. The first three of these are full
// entries, each with a state of its own that is called like its conditions. What a trigger began makes its calls before
// a switch that is on leads elsewhere.
//
//   { "transitions": [{"when": "tExit", "after": 0.2, "call": "Animator_OnFinishClosing"},
//                     {"when": "bShow", "events": [[0, "OnOpenBegin"], [0.2, "OnOpenComplete"]]},
//                     {"from": "bShow", "when": "!bShow", "after": 0.2, "call": "OnCloseComplete"},
//                     {"from": "tExit", "when": "!bShow", "to": "!bShow"}] }
#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/animation/Clip.h"

namespace qorv {

enum class ParameterKind { Bool, Int, Float, Trigger };
QORV_ENUM(ParameterKind)

class AnimatorGraph final : public DataAsset {
  QORV_TYPE(AnimatorGraph, DataAsset)
 public:
  AnimatorGraph() = default;
  // From the text of a file; throws ContentError when it is wrong.
  static Ref<AnimatorGraph> FromText(std::string a_text);

  struct State {
    QORV_STRUCT(State)
    std::string name;
    Ref<Clip> clip;
    float speed = 1;
    bool loop = false;
    bool operator==(const State&) const = default;
  };
  struct Entry {
    QORV_STRUCT(Entry)
    std::string from;  // empty: any state
    std::string to;
    std::string when;
    float share = 0;  // of the clip that must have passed: 2.5 is half through the third round
    float fade = 0;   // seconds
    // Without a state to go to: one is made that makes these calls.
    float after = 0;
    std::string call;
    Value with;
    std::vector<ClipEvent> events;
    bool operator==(const Entry&) const = default;
  };

  // As authored; code that fills them calls OnAfterDeserialize.
  std::map<std::string, Value> parameters;
  std::vector<State> states;
  std::vector<Entry> transitions;
  void OnAfterDeserialize();

  // As the animator reads it.
  struct Parameter {
    std::string name;
    int32_t hash;
    ParameterKind kind;
    double initial;
  };
  struct Condition {
    enum Test : uint8_t { Is, IsNot, Greater, Less, Equal, Triggered };
    size_t parameter;
    Test test;
    double value;
  };
  struct Step {
    size_t to;
    float share;
    float fade;
    std::vector<Condition> conditions;
  };
  struct Node {
    int32_t nameHash;
    int32_t pathHash;  // of "0." and the name: of the only layer
    Ref<Clip> clip;
    float speed;
    bool loop;
    std::vector<Step> steps;
    double length;                // of the clip; 1 second without one
    bool isCallingFirst = false;  // see above
  };
  const std::vector<Parameter>& Parameters() const { return m_parameters; }
  const std::vector<Node>& Nodes() const { return m_nodes; }

 private:
  void AddParameter(const std::string& a_name, ParameterKind a_kind, double a_initial);
  void DeclareWhatConditionsName();
  static void AddStandIn(Entry& a_entry, std::vector<State>& a_states);
  void AddSteps(const Entry& a_entry, const std::vector<State>& a_states);
  std::vector<Condition> ReadConditions(const std::string& a_text) const;

  std::vector<Parameter> m_parameters;
  std::vector<Node> m_nodes;
};

}  // namespace qorv
