/*
 * Plays queued steps on scene objects, one step at a time for each object. UITween::On finds or
 * creates the sequence of an object in s_tweens and starts RunCR if it is not running. RunCR
 * updates the sequences once per frame; each Update applies the current step, or first takes the
 * next one from the queue. A step reads its start values when it begins and stays current until
 * ApplyProgress returns true. RunCR ends when s_tweens is empty, and the next On starts it again.
 */
#include "ui/widgets/UITween.h"

#include <algorithm>

#include "engine/routines/Routine.h"
#include "engine/screen/Effects.h"
#include "engine/screen/ScreenRect.h"
#include "foundation/logging/Guarded.h"
#include "foundation/time/Clock.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(UITweenSequence) {}

QORV_DESCRIBE(UITween) {}

// --- Steps ---

class UITweenStep {
 public:
  explicit UITweenStep(float a_duration) : m_duration(a_duration) {}
  virtual ~UITweenStep() = default;

  // Runs when the step's turn comes, not when it is queued, so that a movement starts from where
  // the previous step left the object.
  void Begin(SceneObject& a_target) {
    m_startTime = Clock::Game();
    Init(a_target);
  }
  // Returns true when the step is finished.
  virtual bool ApplyProgress(SceneObject& a_target) = 0;

 protected:
  virtual void Init(SceneObject& /*a_target*/) {}
  // The elapsed share of the duration: a step of 2 seconds that began at 10 has 0.25 at 10.5 and 1
  // from 12 on. A duration of 0 or less gives 1 at once, which also avoids the division by zero.
  float Progress() const {
    return m_duration > 0 ? std::clamp(static_cast<float>(Clock::Game() - m_startTime) / m_duration, 0.0f, 1.0f) : 1;
  }

 private:
  float m_duration;
  double m_startTime = 0;
};

namespace {

class WaitStep final : public UITweenStep {
 public:
  using UITweenStep::UITweenStep;
  bool ApplyProgress(SceneObject& /*a_target*/) override { return Progress() >= 1; }
};

class WaitWhileStep final : public UITweenStep {
 public:
  explicit WaitWhileStep(std::function<bool()> a_isOver) : UITweenStep(0), m_isOver(std::move(a_isOver)) {}
  bool ApplyProgress(SceneObject& /*a_target*/) override { return m_isOver(); }

 private:
  std::function<bool()> m_isOver;
};

class CallStep final : public UITweenStep {
 public:
  explicit CallStep(std::function<void()> a_action) : UITweenStep(0), m_action(std::move(a_action)) {}
  bool ApplyProgress(SceneObject& /*a_target*/) override {
    m_action();
    return true;
  }

 private:
  std::function<void()> m_action;
};

// The kind of position that a MoveStep changes.
struct Space {
  Vector3 (*get)(const SceneObject&);
  void (*set)(SceneObject&, Vector3);
};
constexpr Space c_world{[](const SceneObject& a) { return a.Position(); },
                        [](SceneObject& a, Vector3 a_place) { a.SetPosition(a_place); }};
constexpr Space c_local{[](const SceneObject& a) { return a.LocalPosition(); },
                        [](SceneObject& a, Vector3 a_place) { a.SetLocalPosition(a_place); }};
// Needs a ScreenRect on the object; UITweenSequence::Update returns early without one. The z value
// is not used.
constexpr Space c_anchored{[](const SceneObject& a) { return Vector3(a.Rect()->At().x, a.Rect()->At().y, 0); },
                           [](SceneObject& a, Vector3 a_place) { a.Rect()->SetAt({a_place.x, a_place.y}); }};

class MoveStep final : public UITweenStep {
 public:
  MoveStep(const Space& a_space, Vector3 a_way, bool a_isGoal, float a_duration, Easing::Ease a_ease)
      : UITweenStep(a_duration), m_space(a_space), m_way(a_way), m_isGoal(a_isGoal), m_ease(a_ease) {}

  void Init(SceneObject& a_target) override {
    m_start = m_space.get(a_target);
    // The ease takes a start and a movement, not a goal: from x = 10 to the goal 30, m_way becomes
    // 20.
    if (m_isGoal) m_way = m_way - m_start;
  }
  bool ApplyProgress(SceneObject& a_target) override {
    const float progress = Progress();
    m_space.set(a_target, m_ease(progress, m_start, m_way));
    return progress >= 1;
  }

 private:
  // A reference, so it must name one of the constants above, which exist for the whole run; a
  // temporary would dangle.
  const Space& m_space;
  Vector3 m_start;
  Vector3 m_way;  // the movement, or the target position until Init
  bool m_isGoal;
  Easing::Ease m_ease;
};

class FollowStep final : public UITweenStep {
 public:
  FollowStep(Ref<SceneObject> a_goal, Vector3 a_offset, float a_duration, Easing::Ease a_ease)
      : UITweenStep(a_duration), m_goal(std::move(a_goal)), m_offset(a_offset), m_ease(a_ease) {}

  void Init(SceneObject& a_target) override { m_start = a_target.Position(); }
  bool ApplyProgress(SceneObject& a_target) override {
    // Without a goal the step ends and the object stays where it is.
    if (!m_goal) return true;
    const float progress = Progress();
    // The movement is computed anew in each update from the fixed start. With a linear ease, start
    // 0 and progress 0.5, a goal at 10 gives 5; if the goal has moved to 20, the same progress
    // gives 10.
    a_target.SetPosition(m_ease(progress, m_start, m_goal->Position() + m_offset - m_start));
    return progress >= 1;
  }

 private:
  Ref<SceneObject> m_goal;
  Vector3 m_offset;
  Vector3 m_start;
  Easing::Ease m_ease;
};

class AlphaStep final : public UITweenStep {
 public:
  AlphaStep(Ref<FadeGroup> a_group, float a_alpha, float a_duration)
      : UITweenStep(a_duration), m_group(std::move(a_group)), m_end(a_alpha) {}

  // The 0 is never applied, because ApplyProgress ends the step at once if there is no group.
  void Init(SceneObject& /*a_target*/) override { m_start = m_group ? m_group->Opacity() : 0; }
  bool ApplyProgress(SceneObject& /*a_target*/) override {
    if (!m_group) return true;
    const float progress = Progress();
    m_group->SetOpacity(Lerp(m_start, m_end, progress));
    return progress >= 1;
  }

 private:
  Ref<FadeGroup> m_group;
  float m_start = 0;
  float m_end;
};

}  // namespace

// --- UITweenSequence ---

UITweenSequence::UITweenSequence(SceneObject* a_target) : m_target(a_target) {}
// Defined here because the unique_ptr members need the complete UITweenStep to delete it.
UITweenSequence::~UITweenSequence() = default;

template <class Step, class... Args>
UITweenSequence& UITweenSequence::Append(Args&&... a_arguments) {
  m_steps.push_back(std::make_unique<Step>(std::forward<Args>(a_arguments)...));
  return *this;
}

UITweenSequence& UITweenSequence::Wait(float a_seconds) {
  return Append<WaitStep>(a_seconds);
}
UITweenSequence& UITweenSequence::WaitWhile(std::function<bool()> a_isOver) {
  return Append<WaitWhileStep>(std::move(a_isOver));
}
UITweenSequence& UITweenSequence::Call(std::function<void()> a_action) {
  return Append<CallStep>(std::move(a_action));
}
UITweenSequence& UITweenSequence::MoveDeltaPosition(const Vector3& a_delta, float a_duration, Easing::Ease a_ease) {
  return Append<MoveStep>(c_world, a_delta, false, a_duration, a_ease);
}
UITweenSequence& UITweenSequence::MoveDeltaLocalPosition(const Vector3& a_delta, float a_duration,
                                                         Easing::Ease a_ease) {
  return Append<MoveStep>(c_local, a_delta, false, a_duration, a_ease);
}
UITweenSequence& UITweenSequence::MoveToPosition(const Vector3& a_target, float a_duration, Easing::Ease a_ease) {
  return Append<MoveStep>(c_world, a_target, true, a_duration, a_ease);
}
UITweenSequence& UITweenSequence::MoveToLocalPosition(const Vector3& a_target, float a_duration, Easing::Ease a_ease) {
  return Append<MoveStep>(c_local, a_target, true, a_duration, a_ease);
}
UITweenSequence& UITweenSequence::MoveToAnchoredPosition(const Vector3& a_target, float a_duration,
                                                         Easing::Ease a_ease) {
  return Append<MoveStep>(c_anchored, a_target, true, a_duration, a_ease);
}
UITweenSequence& UITweenSequence::MoveToTargetTranform(Ref<SceneObject> a_target, float a_duration, Easing::Ease a_ease,
                                                       const Vector3& a_offset) {
  return Append<FollowStep>(std::move(a_target), a_offset, a_duration, a_ease);
}
UITweenSequence& UITweenSequence::ToAlpha(Ref<FadeGroup> a_group, float a_alpha, float a_duration) {
  return Append<AlphaStep>(std::move(a_group), a_alpha, a_duration);
}

// Only notes how many steps to drop; Update removes them. A step may call this through
// UITween::Kill while it runs, and must not be destroyed during its own ApplyProgress. Steps
// appended later lie behind the count and survive: with 3 queued and 1 added afterwards, Update
// erases 3 and goes on with the fourth.
void UITweenSequence::Purge() {
  m_purgeSteps = m_steps.size();
}

// A target without a ScreenRect counts as over too, so its steps are discarded without having run.
bool UITweenSequence::IsOver() const {
  return !m_target || !m_target->Rect() || (!m_currentStep && m_steps.empty());
}

void UITweenSequence::Update() {
  if (!m_target || !m_target->Rect()) return;
  if (m_purgeSteps > 0) {
    m_currentStep = nullptr;
    // The exchange resets the count, otherwise the next Update would erase newer steps as well.
    m_steps.erase(m_steps.begin(), m_steps.begin() + static_cast<ptrdiff_t>(std::exchange(m_purgeSteps, 0)));
  }
  if (!m_currentStep) {
    if (m_steps.empty()) return;
    // Taken out of the queue before it runs, so a step that appends to its own sequence can make
    // m_steps grow without harm to itself.
    m_currentStep = std::move(m_steps.front());
    m_steps.erase(m_steps.begin());
    m_currentStep->Begin(*m_target);
  }
  bool isFinished = true;  // also if the step throws
  Guarded(m_target.Get(), "a tween", [&] { isFinished = m_currentStep->ApplyProgress(*m_target); });
  // The next step has to wait for the next Update, even if this one took no time.
  if (isFinished) m_currentStep = nullptr;
}

// --- UITween ---

namespace {

struct Tween {
  Ref<SceneObject> target;
  Ref<UITweenSequence> sequence;
  // Set by Kill and cleared by On, so an object that gets new steps before the next pass keeps its
  // entry.
  bool isKilled = false;
};
std::vector<Tween> s_tweens;
Ref<UITween> s_script;

// The pointer leads into s_tweens and is valid only until the vector changes.
Tween* FindTween(const SceneObject* a_target) {
  const auto found = std::ranges::find(s_tweens, a_target, [](const Tween& a) { return a.target.Peek(); });
  return found == s_tweens.end() ? nullptr : &*found;
}

}  // namespace

// The sequence is held by s_tweens, and RunCR drops it when it is over. Append the steps right
// away and do not keep the reference.
UITweenSequence& UITween::On(SceneObject* a_target) {
  if (!s_script) s_script = SceneObject::New("UITweenManager")->Add<UITween>();
  Tween* tween = FindTween(a_target);
  if (!tween) tween = &s_tweens.emplace_back(a_target, New<UITweenSequence>(a_target));
  tween->isKilled = false;
  const Ref<UITweenSequence> sequence = tween->sequence;
  if (!s_script->m_isRunning) s_script->Start(s_script->RunCR());
  return *sequence;
}

void UITween::Kill(SceneObject* a_target) {
  Tween* tween = FindTween(a_target);
  if (!tween) return;
  // Needed besides the mark: if On clears the mark before the next pass, the old steps must still
  // go.
  tween->sequence->Purge();
  tween->isKilled = true;
}

// Iterates over a copy: sequences that steps add are updated from the next frame on.
Routine UITween::RunCR() {
  m_isRunning = true;
  // On starts this routine before its caller has appended a step. Without the wait, the new
  // sequence would be empty and count as over.
  co_await EndOfFrame();
  while (!s_tweens.empty()) {
    std::erase_if(s_tweens, [](const Tween& a) { return a.isKilled; });
    // A step can call On, which may reallocate s_tweens. The Refs in the copy also keep each
    // sequence alive during the pass.
    const std::vector<Tween> present = s_tweens;
    std::vector<const UITweenSequence*> over;
    for (const Tween& tween : present) {
      if (tween.sequence->IsOver()) {
        over.push_back(tween.sequence.Get());
      } else {
        tween.sequence->Update();
      }
    }
    // Removes a sequence only if it was over when visited and still is, since a later step in the
    // same pass may have appended to it. One that finishes during this pass is not in the list
    // yet: if its last step ends in frame 5, it is removed in frame 6, unless it has new steps by
    // then.
    std::erase_if(s_tweens, [&](const Tween& a) {
      return a.sequence->IsOver() && std::ranges::find(over, a.sequence.Get()) != over.end();
    });
    co_await NextFrame();
  }
  // Lets the next On start the routine again.
  m_isRunning = false;
}

}  // namespace qorv
