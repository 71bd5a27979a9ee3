// Plays an AnimatorGraph on its object: code sets parameters, the graph moves from state to state, the clips of the
// states move the tree and call methods of the components beside the animator. One layer, called 0.
//
// Hiding the object brings the first state back, and the parameters as they were authored. The component switched off
// keeps its state and goes on from there.
#pragma once

#include <string>
#include <vector>

#include "engine/animation/AnimatorGraph.h"
#include "engine/animation/NameHash.h"
#include "engine/routines/Routine.h"
#include "engine/scene/Component.h"

namespace qorv {

class ClipPose;

// Where an animator is.
struct AnimatorState {
  int32_t nameHash = 0;
  int32_t pathHash = 0;  // of "0." and the name
  float share = 0;       // of the clip's length that passed: 2.5 is half through the third round

  bool Is(NameHash a_name) const { return nameHash == a_name.value || pathHash == a_name.value; }
};

// The pose of what no camera can see need not be kept up. Transitions and calls go on in any case.
enum class HiddenMode { Always, PoseWhenSeen };
QORV_ENUM(HiddenMode)

class Animator final : public Component {
  QORV_TYPE(Animator, Component)
 public:
  // Its object is shown and it has a graph. Before that setters do nothing, and getters give false or 0.
  bool Ready() const;

  const Ref<AnimatorGraph>& Graph() const { return m_graph; }
  bool HasGraph() const { return m_graph != nullptr; }
  void SetGraph(Ref<AnimatorGraph> a_graph);  // starts anew in its first state

  // By name or hash. What the graph does not know is ignored.
  void Set(NameHash a_parameter, bool a_value) { SetNumber(a_parameter, a_value); }
  void Set(NameHash a_parameter, int a_value) { SetNumber(a_parameter, a_value); }
  void Set(NameHash a_parameter, float a_value) { SetNumber(a_parameter, a_value); }
  bool GetBool(NameHash a_parameter) const { return GetNumber(a_parameter) != 0; }
  int GetInt(NameHash a_parameter) const { return static_cast<int>(GetNumber(a_parameter)); }
  float GetFloat(NameHash a_parameter) const { return static_cast<float>(GetNumber(a_parameter)); }
  // Stays set until a transition uses it.
  void Trigger(NameHash a_parameter) { SetNumber(a_parameter, 1); }
  void ResetTrigger(NameHash a_parameter) { SetNumber(a_parameter, 0); }
  const std::vector<AnimatorGraph::Parameter>& Parameters() const;

  // At once, without a fade. a_share 1: at its end.
  void Play(NameHash a_state, float a_share = 0);
  bool HasState(NameHash a_state) const;
  // Still told while others hear that the object is hidden.
  AnimatorState State() const;
  // Those that play now, the one of the present state first; empty for a state without one.
  struct PlayingClip {
    std::string name;
    float length;
  };
  std::vector<PlayingClip> Clips() const;
  bool Fading() const { return m_fadeLeft > 0; }

  // Goes on by so many seconds now; 0 takes the transitions that are due and applies the present pose.
  void Advance(float a_seconds);
  // Back to the first state, with the parameters as authored.
  void Restart();

  // Makes the call that a clip would make: of the method of every component on this object that has it. Clips call it,
  // and tests.
  void Fire(const std::string& a_method, const Value& a_argument = {});

  float speed = 1;
  HiddenMode hiddenMode = HiddenMode::Always;

  void OnEnabled() override;
  void OnDisabled() override;

  static void RunAll();  // the frame's step

 private:
  bool Runs() const { return m_isAwake && m_graph; }  // a graph may be unloaded at any moment
  const AnimatorGraph::Node& Node() const { return m_graph->Nodes()[m_node]; }
  size_t FindNode(NameHash a_state) const;
  void SetNumber(NameHash a_parameter, double a_value);
  double GetNumber(NameHash a_parameter) const;

  void Wake();
  void Forget();
  static Routine ForgetWhenHiddenCR(Animator* a_animator);

  bool WasStopped(bool a_wasRunning) const;
  void Run(double a_seconds);
  void Enter(size_t a_node, double a_time, float a_fade);
  bool Holds(const std::vector<AnimatorGraph::Condition>& a_conditions) const;
  const AnimatorGraph::Step* FindDueStep() const;
  double TimeToNextStep() const;
  double GoOn(double a_seconds);
  bool ApplyPose();
  void Plan(bool a_isPoseDone);

  Ref<AnimatorGraph> m_graph;

  // The rest is empty until it is needed, and again when the object was hidden.
  std::vector<double> m_values;
  std::vector<Ref<ClipPose>> m_poses;  // of the states that were entered
  size_t m_node = 0;
  double m_time = 0;        // in the state's clip, over all rounds
  double m_quietUntil = 0;  // until that time nothing else happens
  float m_fade = 0;
  float m_fadeLeft = 0;
  uint32_t m_changes = 0;  // of the state
  bool m_isAwake = false;
  bool m_isNew = false;   // the calls at 0 are still to be made
  RoutineHandle m_watch;  // ends when the object is hidden
  int m_place = -1;
};

}  // namespace qorv
