/*
 * Stresses the scene with random changes made from inside hooks and routines, and checks that the
 * hooks of each component still run in a valid order. Each Wild component counts its own hooks and
 * then calls Act, which changes some object and may thereby run further hooks that act again.
 * Limits on depth and number of actions keep this finite. After each frame of the first test
 * ExpectSound compares the whole tree with the counters, and at the end no Wild may be left. The
 * random numbers depend on the seed alone, so a failing seed can be repeated.
 */
#include <gtest/gtest.h>

#include <random>

#include "driver/TestClock.h"
#include "engine/routines/Routine.h"
#include "engine/scene/Scenes.h"
#include "foundation/types/Describe.h"
#include "tests/support/NewProcess.h"

namespace qorv {

// A component that performs random actions in its hooks and routines. In any case, the hooks of each component must be
// called in the correct order, and none may be left out.
class Wild : public Component {
  QORV_TYPE(Wild, Component)
 public:
  // Each counter is 0 or 1: `enabled` goes up and down with the state, while the others rise once
  // and stay.
  int created = 0;
  int enabled = 0;
  int started = 0;
  int destroyed = 0;
  Ref<Wild> partner;

  void OnCreated() override {
    EXPECT_EQ(++created, 1);
    Act();
  }
  void OnEnabled() override {
    // The difference is 1 only between the created and the destroyed hook.
    EXPECT_EQ(created - destroyed, 1);
    EXPECT_EQ(++enabled, 1);
    Act();
  }
  void OnStarted() override {
    EXPECT_EQ(++started, 1);
    Run();
  }
  void OnFrame() override { Run(); }
  void OnLateFrame() override { Run(); }
  void OnDisabled() override {
    EXPECT_EQ(created - destroyed, 1);
    EXPECT_EQ(--enabled, 0);
    Act();
  }
  void OnDestroyed() override {
    EXPECT_EQ(enabled, 0);
    EXPECT_EQ(++destroyed, 1);
    Act();
  }
  void OnChildrenChanged() override {
    EXPECT_EQ(destroyed, 0);
    if (Roll(3) == 0) Act();
  }

  static void Begin(unsigned a_seed) {
    s_random.seed(a_seed);
    s_objects.clear();
    s_routines.clear();
  }
  static void Act(int a_acts) {
    // Resets the limit before acting on new objects, and again below so that the hooks and
    // routines of the following frame have their own 200 actions.
    for (s_actsLeft = 200; a_acts > 0; --a_acts) ActOn(SceneObject::New("n"));
    s_actsLeft = 200;
  }
  // With no actions left ActOn returns at once, so the cleanup is not disturbed by new objects.
  static void Rest() { s_actsLeft = 0; }

 private:
  static int Roll(size_t a_sides) { return static_cast<int>(s_random() % a_sides); }
  static SceneObject* Any() {
    // References to destroyed objects read as null and are dropped first, so the choice falls on
    // existing ones.
    std::erase_if(s_objects, [](const Ref<SceneObject>& a) { return !a; });
    return s_objects.empty() ? nullptr : s_objects[static_cast<size_t>(Roll(s_objects.size()))].Get();
  }
  static Wild& AnyOn(SceneObject& a_object) {
    const auto& components = a_object.Components();
    if (components.empty()) return *a_object.Add<Wild>();
    // Peek is needed because the component may already be destroyed, and acting on such a
    // component is part of the test.
    return static_cast<Wild&>(*components[static_cast<size_t>(Roll(components.size()))].Peek());
  }

  void Run() {
    EXPECT_EQ(started, 1);
    EXPECT_EQ(enabled, 1);
    Act();
  }
  void Act() { ActOn(Roll(3) == 0 && !Owner().Destroyed() ? &Owner() : Any()); }

  static void ActOn(SceneObject* a_object) {
    // Hooks run inside the actions below and call this function again, so the depth limits the
    // nesting and the counter limits the total. Returning before `s_depth` is raised keeps it
    // balanced.
    if (!a_object || s_depth > 4 || s_actsLeft <= 0) return;
    --s_actsLeft;
    ++s_depth;
    Wild& wild = AnyOn(*a_object);  // safe even if the object was destroyed
    SceneObject* other = Roll(3) ? Any() : nullptr;
    switch (Roll(16)) {
      case 0:
      case 1:
      case 2:
        if (s_objects.size() > 60) break;
        s_objects.push_back(SceneObject::New("n", Roll(2) ? a_object : nullptr));
        // The hook that tells the parent about its new child may already have destroyed the
        // object, so a checked access could throw.
        s_objects.back().Peek()->Add<Wild>();
        break;
      case 3: {
        const Ref<SceneObject> tree = SceneObject::NewTemplate("t");
        tree->Add<Wild>();
        SceneObject::New("c", tree.Get())->Add<Wild>();
        tree->Enter(other);
        s_objects.push_back(tree);
        break;
      }
      case 4:
      case 5:
        a_object->SetActive(!a_object->Active());
        break;
      case 6:
      case 7:
        a_object->SetParent(other, Roll(2) ? Keep::Local : Keep::World);
        break;
      case 8:
        Destroy(a_object, Roll(2) ? 0 : 0.3f);
        break;
      case 9:
        DestroyNow(Roll(3) ? nullptr : a_object);
        break;
      case 10:
        wild.SetEnabled(!wild.Enabled());
        break;
      case 11:
        Roll(2) ? Destroy(&wild) : DestroyNow(&wild);
        break;
      case 12:
      case 13:
        s_routines.push_back(wild.Start(Work(&wild, 0)));
        break;
      case 14:
        Roll(2) ? wild.StopAll() : AnyRoutine().Stop();
        break;
      case 15:
        wild.partner = other ? other->Get<Wild>() : nullptr;
        if (Roll(3) == 0) a_object->KeepAcrossScenes();
        if (Roll(10) == 0) Scenes::Load("next");
        break;
    }
    a_object->SetOrder(Roll(5));
    --s_depth;
  }

  static RoutineHandle AnyRoutine() {
    return s_routines.empty() ? RoutineHandle() : s_routines[static_cast<size_t>(Roll(s_routines.size()))];
  }
  // The reference is a parameter by value, so the coroutine holds the component even after it is
  // destroyed and Peek stays usable.
  static Routine Work(Ref<Wild> a_own, int a_depth) {
    struct Scope {
      Wild& own;
      // Acts whenever the routine ends, including when it is stopped while waiting or left by an
      // exception.
      ~Scope() { own.Act(); }
    } scope{*a_own.Peek()};
    for (int steps = Roll(4); steps >= 0; --steps) {
      a_own.Peek()->Act();
      // The last two kinds start a nested routine and are left out from depth 3 on, which bounds
      // the recursion.
      const int kind = Roll(a_depth < 3 ? 8 : 6);
      if (kind == 0) co_await NextFrame();
      if (kind == 1) co_await EndOfFrame();
      if (kind == 2) co_await Seconds(0.2f);
      if (kind == 3) co_await RealSeconds(0.2f);
      // Acts at each check and then goes on waiting in two of three cases.
      if (kind == 4) co_await While([&] { return a_own.Peek()->Act(), Roll(3) != 0; });
      if (kind == 5) co_await Done(AnyRoutine());
      if (kind == 6) co_await qorv::Run(Work(a_own, a_depth + 1));
      if (kind == 7) co_await Through(Work(a_own, a_depth + 1));
    }
    if (Roll(20) == 0) throw std::runtime_error("on purpose");
  }

  static inline std::mt19937 s_random;
  static inline std::vector<Ref<SceneObject>> s_objects;
  static inline std::vector<RoutineHandle> s_routines;
  static inline int s_actsLeft = 0;
  static inline int s_depth = 0;
};
QORV_DESCRIBE(Wild) {
  QORV_FIELDS(partner);
}

// Checks an object and everything below it. It is shown only if it and all its parents are active,
// and a component runs only if it is also enabled itself.
static void ExpectSound(const SceneObject& a_object, bool a_isShownAbove) {
  const bool isShown = a_isShownAbove && a_object.Active();
  EXPECT_EQ(a_object.Shown(), isShown);
  for (const Ref<Component>& component : a_object.Components()) {
    const Wild& wild = static_cast<const Wild&>(*component);
    EXPECT_EQ(wild.Running(), isShown && wild.Enabled());
    EXPECT_EQ(wild.enabled, wild.Running());
    // A shown component must have had its created hook; one that is not shown may still be waiting
    // for it.
    EXPECT_GE(wild.created, isShown);
  }
  for (int i = 0; i < a_object.ChildCount(); ++i) ExpectSound(*a_object.Child(i), isShown);
}

static std::optional<Scenes::Trees> MakeScene(const std::string&) {
  Scenes::Trees trees;
  for (int i = 0; i < 3; ++i) {
    trees.push_back(SceneObject::NewTemplate("s"));
    trees.back()->Add<Wild>();
  }
  return trees;
}

TEST(WildHooks, KeepOrderUnderRandomChanges) {
  TestClock clock;
  Scenes::SetSource(&MakeScene);
  // Stops after the first failing seed, which the trace names.
  for (unsigned seed = 0; seed < 20 && !testing::Test::HasFailure(); ++seed) {
    SCOPED_TRACE(seed);
    Wild::Begin(seed);
    for (int frame = 0; frame < 20; ++frame) {
      Wild::Act(5);
      clock.Frames(1);
      for (const SceneObject* root : Scenes::Roots()) ExpectSound(*root, true);
    }
    Wild::Rest();
    clock.Frames(1);  // a scene change may be pending
    for (SceneObject* root : Scenes::Roots()) DestroyNow(root);
    // Drops the references and routine handles of the test. The limit for actions stays at 0, so
    // the last frame remains quiet.
    Wild::Begin(seed);
    clock.Frames(1, 1);  // releases objects with a delayed destruction
    for (const Scenes::Count& left : Scenes::CountObjects()) EXPECT_NE(left.type, &Wild::StaticType()) << left.number;
  }
}

TEST(WildHooks, EndWithProgramUnderRandomChanges) {
  for (unsigned seed = 0; seed < 10 && !testing::Test::HasFailure(); ++seed) {
    SCOPED_TRACE(seed);
    // Each seed gets its own process because FrameLoop::Finish ends the frame loop. Rest is not
    // called before, so hooks go on acting while everything is being destroyed, and still no root
    // may remain.
    InNewProcess([seed] {
      TestClock clock;
      Scenes::SetSource(&MakeScene);
      Wild::Begin(seed);
      for (int frame = 0; frame < 10; ++frame) {
        Wild::Act(5);
        clock.Frames(1);
      }
      FrameLoop::Finish();
      EXPECT_TRUE(Scenes::Roots().empty());
      Wild::Begin(seed);
      for (const Scenes::Count& left : Scenes::CountObjects()) EXPECT_NE(left.type, &Wild::StaticType()) << left.number;
    });
  }
}

}  // namespace qorv
