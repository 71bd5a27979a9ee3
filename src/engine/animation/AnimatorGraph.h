// The states of an Animator, the clips that they play, and the transitions between them. Loaded from a `.graph` file,
// or written directly in the field that uses it:
//
//   { "parameters": {"bMoving": false, "Tier": 0, "Attack": "trigger"},
//     "states": [{"name": "Idle", "clip": "@Clips/Idle", "loop": true}, {"name": "Run", "clip": "@Clips/Run"}],
//     "transitions": [{"from": "Idle", "to": "Run", "when": "bMoving, Tier > 1", "fade": 0.2},
//                     {"from": "Run", "to": "Idle", "when": "!bMoving", "share": 0.9}] }
//
// Conditions are "name" (a Bool that is true, or a set trigger), "!name", "name > 2", "name < 2" and "name = 2". All
// conditions of a transition must hold. If several transitions are due, the first one in the file is taken. Parameters
// that are not listed are declared by the conditions that use them.
//
// A screen without animations only needs the events that its clips would call. For a transition with "call" or
// "events", a state is created. Its name is "to" or, without "to", the text of the conditions. If such a state was
// entered by a trigger, transitions from any state wait until its events were called, unless they have a trigger
// themselves.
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
  // Parses the text of a `.graph` file. Throws ContentError if it is invalid.
  static Ref<AnimatorGraph> FromText(std::string a_text);

  // Limits the speed of states and animators, because a looping clip calls its events in each repetition.
  static constexpr float c_highestSpeed = 100;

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
    std::string from;  // empty for a transition from any state
    std::string to;
    std::string when;
    // Earliest position in the clip, as a multiple of its length: 2.5 is halfway through the third repetition.
    float share = 0;
    float fade = 0;  // seconds
    // If "call" or "events" is set, a state is created that calls them, and the transition leads to it.
    float after = 0;  // seconds until "call"
    std::string call;
    Value with;
    std::vector<ClipEvent> events;
    bool operator==(const Entry&) const = default;
  };

  // The authored form. Code that changes these fields must call OnAfterDeserialize afterwards.
  std::map<std::string, Value> parameters;
  std::vector<State> states;
  std::vector<Entry> transitions;
  void OnAfterDeserialize();

  // The compiled form, which Animator reads.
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
    int32_t pathHash;  // hash of "0." and the name, where "0" is the only layer
    Ref<Clip> clip;
    float speed;
    bool loop;
    std::vector<Step> steps;
    double length;            // seconds; 1 without a clip or if its length is 0
    bool mustFinish = false;  // untriggered transitions from any state wait for the end of the clip
  };
  const std::vector<Parameter>& Parameters() const { return m_parameters; }
  const std::vector<Node>& Nodes() const { return m_nodes; }

 private:
  void AddParameter(const std::string& a_name, ParameterKind a_kind, double a_initial);
  void DeclareConditionParameters();
  static void AddGeneratedState(Entry& a_entry, std::vector<State>& a_states);
  void AddSteps(const Entry& a_entry, const std::vector<State>& a_states);
  std::vector<Condition> ReadConditions(const std::string& a_text) const;

  std::vector<Parameter> m_parameters;
  std::vector<Node> m_nodes;
};

}  // namespace qorv
