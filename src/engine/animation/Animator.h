// Plays an AnimatorGraph on its object. Code sets parameters, the graph changes its state accordingly, and the clips of
// the states animate the object's tree and call methods of the components on the same object. There is a single layer,
// named "0".
//
// Hiding the object resets the animator to the first state and the initial parameters. Disabling only the component
// keeps the state, and enabling it resumes from there.
#pragma once

#include <string>
#include <vector>

#include "engine/animation/AnimatorGraph.h"
#include "engine/animation/NameHash.h"
#include "engine/routines/Routine.h"
#include "engine/scene/Component.h"

namespace qorv {

class ClipPose;

// The current state of an animator.
struct AnimatorState {
  int32_t nameHash = 0;
  int32_t pathHash = 0;  // hash of the layer and the name: "0.Name"
  float share = 0;       // elapsed time divided by the clip's length: 2.5 is halfway through the third repetition

  bool Is(NameHash a_name) const { return nameHash == a_name.value || pathHash == a_name.value; }
};

// PoseWhenSeen skips the pose while no camera shows the object's layer, except on screens. Transitions and events
// continue either way.
enum class HiddenMode { Always, PoseWhenSeen };
QORV_ENUM(HiddenMode)

class Animator final : public Component {
  QORV_TYPE(Animator, Component)
 public:
  // True if the object is shown and the animator has a graph. Otherwise Set, Trigger, Play and Advance do nothing, and
  // all parameters read as false or 0.
  bool Ready() const;

  const Ref<AnimatorGraph>& Graph() const { return m_graph; }
  bool HasGraph() const { return m_graph != nullptr; }
  void SetGraph(Ref<AnimatorGraph> a_graph);  // restarts in the first state of the new graph

  // Parameters are given by name or hash. Unknown parameters are ignored.
  void Set(NameHash a_parameter, bool a_value) { SetNumber(a_parameter, a_value); }
  void Set(NameHash a_parameter, int a_value) { SetNumber(a_parameter, a_value); }
  void Set(NameHash a_parameter, float a_value) { SetNumber(a_parameter, a_value); }
  bool GetBool(NameHash a_parameter) const { return GetNumber(a_parameter) != 0; }
  int GetInt(NameHash a_parameter) const { return static_cast<int>(GetNumber(a_parameter)); }
  float GetFloat(NameHash a_parameter) const { return static_cast<float>(GetNumber(a_parameter)); }
  // The trigger stays set until a transition uses it.
  void Trigger(NameHash a_parameter) { SetNumber(a_parameter, 1); }
  void ResetTrigger(NameHash a_parameter) { SetNumber(a_parameter, 0); }
  const std::vector<AnimatorGraph::Parameter>& Parameters() const;

  // Changes the state immediately, without a fade. a_share is the start position in the clip: 0 is its start, 1 its
  // end.
  void Play(NameHash a_state, float a_share = 0);
  bool HasState(NameHash a_state) const;
  // Remains valid during the OnDisabled callbacks of an object that is being hidden.
  AnimatorState State() const;
  // The clip of the current state; empty if the state has none.
  struct PlayingClip {
    std::string name;
    float length;
  };
  std::vector<PlayingClip> Clips() const;
  bool Fading() const { return m_fadeLeft > 0; }

  // Advances the animator immediately by a_seconds. With 0, takes the transitions that are due and applies the current
  // pose.
  void Advance(float a_seconds);
  // Returns to the first state and the initial parameters.
  void Restart();

  // Calls the method on every component of this object that has it. The events of clips use it.
  void Fire(const std::string& a_method, const Value& a_argument = {});

  float speed = 1;
  HiddenMode hiddenMode = HiddenMode::Always;

  void OnEnabled() override;
  void OnDisabled() override;

  static void RunAll();  // called by FrameLoop once per frame

 private:
  bool Runs() const { return m_isAwake && m_graph; }  // the graph may be unloaded at any time
  const AnimatorGraph::Node& Node() const { return m_graph->Nodes()[m_node]; }
  size_t FindNode(NameHash a_state) const;
  void SetNumber(NameHash a_parameter, double a_value);
  double GetNumber(NameHash a_parameter) const;

  void Wake();
  void Reset();
  static Routine ResetWhenHiddenCR(Animator* a_animator);

  bool WasStopped(bool a_wasRunning) const;
  void Run(double a_seconds);
  void Enter(size_t a_node, double a_time, float a_fade);
  bool AreMet(const std::vector<AnimatorGraph::Condition>& a_conditions) const;
  const AnimatorGraph::Step* FindDueStep() const;
  double TimeToNextStep() const;
  double AdvanceState(double a_seconds);
  bool ApplyPose();
  void ScheduleNextRun(bool a_isPoseDone);

  Ref<AnimatorGraph> m_graph;

  // Empty until the animator is used for the first time, and again after the object was hidden.
  std::vector<double> m_values;
  std::vector<Ref<ClipPose>> m_poses;  // by state; null for states that were not entered yet
  size_t m_node = 0;
  double m_time = 0;        // seconds in the current clip, including all repetitions
  double m_quietUntil = 0;  // until this m_time neither events nor transitions are due
  float m_fade = 0;
  float m_fadeLeft = 0;
  uint32_t m_changes = 0;  // number of state changes and resets
  bool m_isAwake = false;
  bool m_isNew = false;   // the events at time 0 were not called yet
  RoutineHandle m_watch;  // resets the animator when the object is hidden
  int m_place = -1;
};

}  // namespace qorv
