#include "engine/animation/Animator.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "engine/animation/ClipPose.h"
#include "engine/frame/FrameLoop.h"
#include "engine/view/Camera.h"
#include "engine/view/ShownList.h"
#include "foundation/logging/Guarded.h"
#include "foundation/time/Clock.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE_ENUM(HiddenMode) {
  QORV_MEMBERS(HiddenMode, Always, PoseWhenSeen);
}
QORV_DESCRIBE(Animator) {
  type.Namespace("Engine");
  type.Add("graph", &Self::m_graph);
  QORV_FIELDS(speed, hiddenMode);
}

namespace {

constexpr uint32_t c_mostChanges = 8;  // maximum number of state changes per animator and frame
constexpr double c_never = std::numeric_limits<double>::infinity();
// Seconds. Shorter clips do not repeat, because each frame would call their events thousands of times.
constexpr float c_shortestLoop = 0.001f;
// Tolerance in seconds: events and transitions this close are due now, events first.
constexpr double c_rounding = 1e-6;

const Animator* s_calling = nullptr;  // the animator whose clip event is being called; null outside of events

bool IsLooping(const AnimatorGraph::Node& a_node) {
  return a_node.loop && a_node.clip && a_node.clip->length >= c_shortestLoop;
}

// Iterates over the events of a clip in the order of their times, over all repetitions of a looping clip.
class EventTimes {
 public:
  EventTimes(const AnimatorGraph::Node& a_node, double a_after)
      : m_events(a_node.clip ? a_node.clip->events : s_none), m_round(IsLooping(a_node) ? a_node.clip->length : 0) {
    if (m_round > 0) m_rounds = std::max(0.0, std::floor(a_after / m_round) - 1);
    while (At() <= a_after) Next();
  }
  double At() const { return m_next < m_events.size() ? m_rounds * m_round + m_events[m_next].time : c_never; }
  const ClipEvent& Event() const { return m_events[m_next]; }
  void Next() {
    if (++m_next < m_events.size() || m_round == 0) return;
    m_next = 0;
    ++m_rounds;
  }

 private:
  static const std::vector<ClipEvent> s_none;
  const std::vector<ClipEvent>& m_events;
  const double m_round;
  double m_rounds = 0;
  size_t m_next = 0;
};
const std::vector<ClipEvent> EventTimes::s_none;

}  // namespace

bool Animator::Ready() const {
  return m_graph && !m_graph->Nodes().empty() && Owner().Shown();
}

void Animator::SetGraph(Ref<AnimatorGraph> a_graph) {
  m_graph = std::move(a_graph);
  Reset();
  if (Ready()) Wake();
}

// --- Parameters and states ---

const std::vector<AnimatorGraph::Parameter>& Animator::Parameters() const {
  static const std::vector<AnimatorGraph::Parameter> s_none;
  return m_graph ? m_graph->Parameters() : s_none;
}

void Animator::SetNumber(NameHash a_parameter, double a_value) {
  if (!Ready()) return;
  Wake();
  const auto found = std::ranges::find(Parameters(), a_parameter.value, &AnimatorGraph::Parameter::hash);
  if (found == Parameters().end()) return;
  m_values[static_cast<size_t>(found - Parameters().begin())] = a_value;
  m_quietUntil = 0;
}

double Animator::GetNumber(NameHash a_parameter) const {
  if (!Ready()) return 0;
  const auto found = std::ranges::find(Parameters(), a_parameter.value, &AnimatorGraph::Parameter::hash);
  if (found == Parameters().end()) return 0;
  return m_isAwake ? m_values[static_cast<size_t>(found - Parameters().begin())] : found->initial;
}

size_t Animator::FindNode(NameHash a_state) const {
  if (!m_graph) return 0;
  const std::vector<AnimatorGraph::Node>& nodes = m_graph->Nodes();
  return static_cast<size_t>(std::ranges::find_if(nodes,
                                                  [&](const AnimatorGraph::Node& a) {
                                                    return a.nameHash == a_state.value || a.pathHash == a_state.value;
                                                  }) -
                             nodes.begin());
}

bool Animator::HasState(NameHash a_state) const {
  return m_graph && FindNode(a_state) < m_graph->Nodes().size();
}

void Animator::Play(NameHash a_state, float a_share) {
  if (!Ready() || !HasState(a_state)) return;
  Wake();
  const size_t node = FindNode(a_state);
  Enter(node, a_share * m_graph->Nodes()[node].length, 0);
}

AnimatorState Animator::State() const {
  if (!Runs() && !Ready()) return {};
  return {Node().nameHash, Node().pathHash, static_cast<float>(m_time / Node().length)};
}

std::vector<Animator::PlayingClip> Animator::Clips() const {
  if (!Ready() || !Node().clip) return {};
  return {{Node().clip->Name(), Node().clip->length}};
}

// --- Start and reset ---

void Animator::Wake() {
  if (m_isAwake) return;
  m_isAwake = true;
  for (const AnimatorGraph::Parameter& parameter : m_graph->Parameters()) m_values.push_back(parameter.initial);
  m_poses.resize(m_graph->Nodes().size());
  Enter(0, 0, 0);
  if (!m_watch.Running()) m_watch = Start(ResetWhenHiddenCR(this));
}

void Animator::Reset() {
  m_isAwake = false;
  m_values.clear();
  m_poses.clear();
  m_node = 0;
  m_time = m_quietUntil = 0;
  m_fade = m_fadeLeft = 0;
  ++m_changes;
}

void Animator::Restart() {
  Reset();
  if (Ready()) Wake();
}

void Animator::OnEnabled() {
  ShownList<Animator>::The().Add(this, m_place);
  if (Ready()) Wake();
}

void Animator::OnDisabled() {
  ShownList<Animator>::The().Remove(m_place);
  // If one of the clip's own events disables the animator, the objects keep the pose of that event's time, however long
  // the frame was.
  if (s_calling == this && Runs() && !Destroyed() && Owner().Shown()) ApplyPose();
}

// Resets the animator when its object is hidden. OnDisabled is not called for a component that is already disabled, but
// hiding an object ends the routines of all its components, after every OnDisabled.
Routine Animator::ResetWhenHiddenCR(Animator* a_animator) {
  const struct Guard {
    Animator* animator;
    ~Guard() {
      if (!animator->Owner().Shown()) animator->Reset();
    }
  } guard{a_animator};
  co_await Seconds(std::numeric_limits<float>::max());
}

// --- Frame step ---

[[maybe_unused]] static const bool s_registered = FrameLoop::Register(FrameLoop::Phase::Animators, &Animator::RunAll);

void Animator::RunAll() {
  const std::vector<Animator*>& running = ShownList<Animator>::The().Items();
  const double step = Clock::Step();
  const size_t count = running.size();
  for (size_t i = 0; i < count; ++i) {
    Animator* animator = running[i];
    if (!animator || !animator->Runs()) continue;
    const double seconds = step * std::clamp(animator->speed, 0.0f, AnimatorGraph::c_highestSpeed);
    const double time = animator->m_time + seconds * animator->Node().speed;
    if (time < animator->m_quietUntil) {
      animator->m_time = time;
    } else {
      Guarded(animator, "updating the animator's state", [&] { animator->Run(seconds); });
    }
  }
  // Animators that were enabled by an event of this frame start in the next frame, but their first pose is already
  // drawn in this one.
  for (size_t i = count; i < running.size(); ++i) {
    Animator* animator = running[i];
    if (animator && animator->Runs() && animator->m_isNew) {
      Guarded(animator, "applying the animator's first pose", [&] { animator->ApplyPose(); });
    }
  }
}

void Animator::Advance(float a_seconds) {
  if (!Ready()) return;
  Wake();
  Run(a_seconds);
}

void Animator::Enter(size_t a_node, double a_time, float a_fade) {
  m_node = a_node;
  m_time = a_time;
  m_quietUntil = 0;
  m_fade = m_fadeLeft = a_fade;
  m_isNew = a_time == 0;
  ++m_changes;

  const Ref<Clip>& clip = Node().clip;
  Ref<ClipPose>& pose = m_poses[a_node];
  if (!pose && clip && !(clip->curves.empty() && clip->swaps.empty())) pose = New<ClipPose>(*clip, Owner());
  if (pose && a_fade > 0) pose->StoreStart();
}

// True if an event has disabled or destroyed the animator. An animator that was already disabled is being advanced by
// code and continues.
bool Animator::WasStopped(bool a_wasRunning) const {
  return Destroyed() || (a_wasRunning && !Running());
}

void Animator::Run(double a_seconds) {
  const uint32_t first = m_changes;
  const bool isRunning = Running();
  bool isPoseOld = false;
  while (Runs() && !WasStopped(isRunning) && m_changes - first < c_mostChanges) {
    if (m_isNew) {
      m_isNew = false;
      isPoseOld = true;
      AdvanceState(0);
    } else if (const AnimatorGraph::Step* step = FindDueStep()) {
      // Apply the old state's last pose first: the next state may not animate the same fields. The pose may also change
      // which transition is due, so the search starts again.
      if (std::exchange(isPoseOld, false)) {
        ApplyPose();
        continue;
      }
      for (const AnimatorGraph::Condition& condition : step->conditions) {
        if (condition.test == AnimatorGraph::Condition::Triggered) m_values[condition.parameter] = 0;
      }
      Enter(step->to, 0, step->fade);
    } else if (a_seconds > 0) {
      isPoseOld = true;
      a_seconds -= AdvanceState(std::min(a_seconds, TimeToNextStep()));
    } else {
      break;
    }
  }
  if (!Runs() || WasStopped(isRunning)) return;
  const bool isPoseDone = ApplyPose();
  if (Runs()) ScheduleNextRun(isPoseDone);
}

bool Animator::AreMet(const std::vector<AnimatorGraph::Condition>& a_conditions) const {
  using Condition = AnimatorGraph::Condition;
  return std::ranges::all_of(a_conditions, [&](const Condition& a_condition) {
    const double value = m_values[a_condition.parameter];
    switch (a_condition.test) {
      case Condition::Is:
      case Condition::Triggered:
        return value != 0;
      case Condition::IsNot:
        return value == 0;
      case Condition::Greater:
        return value > a_condition.value;
      case Condition::Less:
        return value < a_condition.value;
      default:
        return value == a_condition.value;
    }
  });
}

const AnimatorGraph::Step* Animator::FindDueStep() const {
  if (m_fadeLeft > 0) return nullptr;
  for (const AnimatorGraph::Step& step : Node().steps) {
    if (m_time >= step.share * Node().length - c_rounding && AreMet(step.conditions)) return &step;
  }
  return nullptr;
}

double Animator::TimeToNextStep() const {
  if (m_fadeLeft > 0) return m_fadeLeft;
  double time = c_never;
  for (const AnimatorGraph::Step& step : Node().steps) {
    const double left = step.share * Node().length - m_time;
    if (left > 0 && left < time && AreMet(step.conditions)) time = left;
  }
  return Node().speed > 0 ? time / Node().speed : c_never;
}

// Advances the time of the current state and calls the events on the way. Returns the seconds that were used up, which
// is less than a_seconds if an event changed the state or disabled the animator.
double Animator::AdvanceState(double a_seconds) {
  const Ref<AnimatorGraph> graph = m_graph;  // keeps the graph alive: an event may replace it
  const AnimatorGraph::Node& node = Node();
  const uint32_t state = m_changes;
  const bool isRunning = Running();
  const double from = m_time;
  m_time += a_seconds * node.speed;
  m_fadeLeft = std::max(0.0f, m_fadeLeft - static_cast<float>(a_seconds));
  const double until = m_time + c_rounding;
  // In a new state the events at time 0 are due as well.
  for (EventTimes next(node, a_seconds > 0 ? from + c_rounding : -1); next.At() <= until; next.Next()) {
    // During the call, m_time is the event's time, so that a disabled animator resumes from there.
    const double end = std::exchange(m_time, next.At());
    const Animator* before = std::exchange(s_calling, this);
    Fire(next.Event().call, next.Event().with);
    s_calling = before;
    if (m_changes != state || WasStopped(isRunning)) return (next.At() - from) / node.speed;
    m_time = end;
  }
  return a_seconds;
}

void Animator::Fire(const std::string& a_method, const Value& a_argument) {
  CallComponents(Owner(), a_method, a_argument);
}

// Returns true if the pose will not change any more in this state.
bool Animator::ApplyPose() {
  const Ref<ClipPose> pose = m_poses[m_node];
  if (!pose || !Node().clip) return true;
  const bool isSeen = hiddenMode == HiddenMode::Always || Owner().Rect() ||
                      std::ranges::any_of(Camera::All(), [&](const Camera* a) { return a->Sees(Owner().Layer()); });
  if (!isSeen) return false;
  const double length = Node().clip->length;
  const double time = IsLooping(Node()) ? std::fmod(m_time, length) : std::min(m_time, length);
  const bool isLast = !IsLooping(Node()) && m_time >= length;
  const uint32_t state = m_changes;
  pose->Apply(static_cast<float>(time), m_fadeLeft > 0 ? 1 - m_fadeLeft / m_fade : 1);
  return isLast && m_changes == state;
}

// Computes until when RunAll can skip this animator, since most animators wait in a finished state.
void Animator::ScheduleNextRun(bool a_isPoseDone) {
  m_quietUntil = 0;
  if (!a_isPoseDone || m_fadeLeft > 0 || m_isNew) return;
  const double next = std::min(EventTimes(Node(), m_time + c_rounding).At(), m_time + TimeToNextStep() * Node().speed);
  m_quietUntil = next - c_rounding;
}

}  // namespace qorv
