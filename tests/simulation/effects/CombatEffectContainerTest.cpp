/*
 * Drives a container tick by tick and compares the order in which effects start, update and
 * complete. LoggedEffect writes each event into the log of the fixture, and Tick clears that log
 * first, so it returns the events of a single update. Added effects wait in a queue until the next
 * LogicUpdate. Cancelling is tested from outside and from within an effect's own OnStart.
 */
#include "simulation/effects/CombatEffectContainer.h"

#include <gtest/gtest.h>

#include <string>

#include "simulation/effects/CombatEffect.h"
#include "simulation/effects/CombatEffectInfo.h"

namespace qorv {

namespace {

struct StartInfo : CombatEffectInfo {
  explicit StartInfo(int32_t a_frameStart) : CombatEffectInfo(a_frameStart) {}
};

// Logs its name with each event: "s" for start, "u" for update, "c" for completion.
class LoggedEffect : public CombatEffect {
 public:
  LoggedEffect(std::string& a_log, std::string a_name, int32_t a_frameStart, int32_t a_lastTick,
               bool a_mustFinish = false)
      : CombatEffect(New<StartInfo>(a_frameStart)),
        m_log(a_log),
        m_name(std::move(a_name)),
        m_lastTick(a_lastTick),
        m_mustFinish(a_mustFinish) {}

  bool MustFinish() const override { return m_mustFinish; }
  void OnStart() override { Write("s"); }
  void UpdateEffect() override { Write("u"); }
  // The elapsed time includes the delay before the start, so a_lastTick counts from the first tick
  // after adding, not from the first update.
  bool IsComplete() override { return m_elapsedTime >= m_lastTick; }
  void OnComplete() override { Write("c"); }

 private:
  void Write(const char* a_event) { m_log += m_name + a_event + " "; }

  std::string& m_log;
  std::string m_name;
  int32_t m_lastTick;
  bool m_mustFinish;
};

struct CombatEffectContainerTest : testing::Test {
  Ref<CombatEffect> Add(const std::string& a_name, int32_t a_frameStart, int32_t a_lastTick,
                        bool a_mustFinish = false) {
    Ref<CombatEffect> effect = New<LoggedEffect>(log, a_name, a_frameStart, a_lastTick, a_mustFinish);
    container.AddEffect(effect);
    return effect;
  }
  std::string Tick() {
    log.clear();
    container.LogicUpdate();
    return log;
  }
  int Running() {
    return static_cast<int>(container.FindEffectInstances([](CombatEffect&) { return true; }).size());
  }

  std::string log;
  CombatEffectContainer container;
};

}  // namespace

TEST_F(CombatEffectContainerTest, EffectsStartRunAndFinish) {
  Add("now", 0, 0);
  // Starts in the second tick and completes in the fourth. Completion is checked before the
  // update, so the last tick logs no "u", and "now" completes without any update.
  Add("later", 2, 4);
  EXPECT_EQ(Running(), 0);  // runs from the next tick on
  EXPECT_EQ(Tick(), "nows nowc ");
  EXPECT_EQ(Tick(), "laters lateru ");
  EXPECT_EQ(Tick(), "lateru ");
  EXPECT_EQ(Tick(), "laterc ");
  EXPECT_EQ(Running(), 0);
}

TEST_F(CombatEffectContainerTest, RunsNewestEffectsFirst) {
  Add("A", 0, 99);
  Add("B", 0, 99);
  Tick();
  Add("C", 0, 99);
  Add("D", 0, 99);
  // The effects added since the last tick run before the older ones, but each group keeps the
  // order in which it was added.
  EXPECT_EQ(Tick(), "Cs Cu Ds Du Au Bu ");
}

TEST_F(CombatEffectContainerTest, CompletesCancelledEffectsOnlyIfRequired) {
  const Ref<CombatEffect> waiting = Add("waiting", 5, 9, true);
  const Ref<CombatEffect> plain = Add("plain", 0, 9);
  const Ref<CombatEffect> must = Add("must", 0, 9, true);
  Tick();
  // Of the three, only "must" completes: "plain" need not finish, and "waiting" has not started,
  // so its MustFinish has no effect.
  container.DestroyEffects({waiting, plain, must});
  EXPECT_EQ(Running(), 3);  // until the next tick
  EXPECT_EQ(Tick(), "mustc ");
  EXPECT_EQ(Running(), 0);

  Add("running", 0, 9, true);
  Tick();
  Add("queued", 0, 0, true);
  log.clear();
  // Without a list the effects end at once, before the next tick. The queued effect has not
  // started and vanishes without a log entry.
  container.DestroyEffects();
  EXPECT_EQ(log, "runningc ");
  EXPECT_EQ(Tick(), "");
}

TEST_F(CombatEffectContainerTest, EffectCanEndAllOthers) {
  struct Ender : CombatEffect {
    explicit Ender(CombatEffectContainer& a_container) : CombatEffect(New<StartInfo>(0)), container(a_container) {}
    // Clears the container in the middle of its update. "old" must still complete, without another
    // update, and "behind" must not start although it belongs to the same tick.
    void OnStart() override { container.DestroyEffects(); }
    bool IsComplete() override { return true; }
    CombatEffectContainer& container;
  };
  Add("old", 0, 99, true);
  Tick();
  container.AddEffect(New<Ender>(container));
  Add("behind", 0, 99);
  EXPECT_EQ(Tick(), "oldc ");
  EXPECT_EQ(Running(), 0);
}

TEST_F(CombatEffectContainerTest, CompletesOnlyOnceIfItEndsTheBattle) {
  struct Toggle : CombatEffect {
    explicit Toggle(CombatEffectContainer& a_container) : CombatEffect(New<StartInfo>(0)), container(a_container) {}
    bool MustFinish() const override { return true; }
    // Ends itself along with the others while it is being started. As IsComplete stays false, the
    // one completion can come only from this call, and the second tick must not repeat it.
    void OnStart() override { container.DestroyEffects(); }
    bool IsComplete() override { return false; }
    void OnComplete() override { ++completions; }
    CombatEffectContainer& container;
    int completions = 0;
  };
  const Ref<Toggle> toggle = New<Toggle>(container);
  container.AddEffect(toggle);
  Tick();
  Tick();
  EXPECT_EQ(toggle->completions, 1);
}

}  // namespace qorv
