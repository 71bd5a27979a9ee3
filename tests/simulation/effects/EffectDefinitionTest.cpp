/*
 * Checks the data from which combat effects are built, and the participants that carry data
 * between them. Serialized infos create the info object that matches their type, and level data
 * and value providers turn a level or a number of power sources into results within their limits.
 * Participants pass data on in two ways: a branch gets what may be forwarded, a clone also gets
 * the rest.
 */
#include <gtest/gtest.h>

#include "simulation/effects/CombatEffectLevelData.h"
#include "simulation/effects/CombatEffectParticipant.h"
#include "simulation/effects/results/CombatResultApplyDamage.h"
#include "simulation/effects/results/CombatResultData.h"
#include "simulation/effects/results/ValueProvider.h"
#include "simulation/effects/status/PowerSourcesEventData.h"
#include "simulation/effects/timing/CombatResultEffectInfo.h"
#include "simulation/effects/timing/SerializedCombatEffectInfo.h"

namespace qorv {

using Type = CombatEffectLevelData::CombatEffectType;
using Info = SerializedCombatEffectInfo;

TEST(EffectDefinition, CreatesInfoByType) {
  const Ref<Info> info =
      Info::CreateSerializedScalablePeriodicInfo(5, 60, 7, FixedValue(0.99f), 2, CombatResultTargetSelector::Source);
  const auto periodic = As<CombatScalablePeriodicEffectInfo>(info->CreateCombatEffectInfo());
  ASSERT_TRUE(periodic);
  // 0.99 x 30 = 29.7 is cut to whole ticks.
  EXPECT_EQ(periodic->m_tickInterval, 29);  // 29.7 rounds down
  EXPECT_EQ(periodic->m_extraSourceCap, 2);
  EXPECT_EQ(periodic->m_frameStart, 5);
  EXPECT_EQ(periodic->m_frameDuration, 60);
  EXPECT_EQ(periodic->PresentationCollectionID(), 7);
  EXPECT_EQ(periodic->m_targetSelector, CombatResultTargetSelector::Source);
  EXPECT_EQ(periodic->GetScalableAmount(), 3);

  info->m_effectInfoType = Type::None;
  EXPECT_FALSE(info->CreateCombatEffectInfo());
  // A number outside the known types must yield null, just like None, instead of some default
  // info.
  info->m_effectInfoType = static_cast<Type>(99);
  EXPECT_FALSE(info->CreateCombatEffectInfo());
}

TEST(EffectDefinition, CreatesInfoOnlyOnce) {
  SerializedCombatResultEffectInfo holder(Info::CreateSerializedToggleInfo(0, 90, 0));
  EXPECT_FALSE(holder.ResultEffectInfo());
  holder.OnAfterDeserialize();
  const CombatResultEffectInfo* built = holder.ResultEffectInfo();
  ASSERT_TRUE(built);
  // Both hooks can build the info. The second must keep the existing object, because pointers to
  // it, like built, may already be in use.
  holder.OnPostLoad();
  EXPECT_EQ(holder.ResultEffectInfo(), built);
}

TEST(EffectDefinition, CalculatesLifetimesForPreloader) {
  const CombatProjectileEffectInfo projectile(0, 5, 0, PositionSelectTime::Start, CombatResultTargetSelector::Primary,
                                              FixedValue(30));
  // 100 units at a speed of 30 take 3.33 seconds, which are 100 ticks at 30 per second. A speed of
  // 0 gives 0 instead of a division by zero.
  EXPECT_EQ(projectile.ComputeLifetime(100), 100);
  const CombatProjectileEffectInfo still(0, 5, 0, PositionSelectTime::Start, CombatResultTargetSelector::Primary,
                                         FixedValue());
  EXPECT_EQ(still.ComputeLifetime(100), 0);
  EXPECT_EQ(CombatPeriodicEffectInfo(0, -1, 0, 0, CombatResultTargetSelector::Primary).GetPreloadScale(), 5400);
  EXPECT_EQ(CombatPeriodicEffectInfo(0, 90, 0, 40, CombatResultTargetSelector::Primary).GetPreloadScale(), 2);
}

TEST(EffectDefinition, ClampsToAuthoredLevels) {
  const Ref<CombatEffectLevelResults> first = New<CombatEffectLevelResults>();
  const Ref<CombatEffectLevelResults> second = New<CombatEffectLevelResults>();
  const CombatEffectLevelData data({first, second}, nullptr);
  // Levels count from 1, so -3 is raised to the first entry and 9 lowered to the last one.
  EXPECT_EQ(data.GetResults(-3), first);
  EXPECT_EQ(data.GetResults(1), first);
  EXPECT_EQ(data.GetResults(2), second);
  EXPECT_EQ(data.GetResults(9), second);
  EXPECT_FALSE(data.ResultEffectInfo());
  // Without any levels there is nothing to clamp to: the results are null and the damage is 0. A
  // level that exists but has no damage result reports -1 instead.
  EXPECT_FALSE(CombatEffectLevelData().GetResults(1));
  EXPECT_EQ(CombatEffectLevelData().GetDamageForLevel(1), 0);
  EXPECT_EQ(first->GetBaseDamage(), -1);
}

TEST(ValueProvider, GrowsWithPowerSources) {
  using Kind = ValueProvider::ValueType;
  CombatEffectParticipant participant(0, nullptr);
  const ValueProvider fixed(Kind::NotScalable, 10, 5, 20);
  const ValueProvider up(Kind::Scalable, 10, 5, 20);
  const ValueProvider down(Kind::Scalable, 10, -5, 0);
  const ValueProvider flat(Kind::Scalable, 10, 0, 20);
  EXPECT_TRUE(fixed.ValidateData(participant));
  // A scalable value needs the data on power sources to be valid, yet evaluating it without them
  // falls back to the base value 10.
  EXPECT_FALSE(up.ValidateData(participant));
  EXPECT_EQ(up.EvaluateValue(participant), 10);

  // Uses a new participant for each call, so that no PowerSourcesEventData of an earlier call is
  // found.
  const auto with = [](const ValueProvider& a_provider, int32_t a_sources) {
    CombatEffectParticipant fired(0, nullptr);
    fired.AddCombatEffectData(New<PowerSourcesEventData>(a_sources));
    return a_provider.EvaluateValue(fired);
  };
  EXPECT_EQ(with(fixed, 5), 10);
  EXPECT_EQ(with(up, 1), 10);
  // The first source gives the base value and each further one adds a step: 10 + 5. Five sources
  // would give 30, which the limit cuts to 20; for down, 10 - 3 x 5 = -5 stops at 0.
  EXPECT_EQ(with(up, 2), 15);
  EXPECT_EQ(with(up, 5), 20);
  EXPECT_EQ(with(down, 4), 0);
  EXPECT_EQ(with(flat, 4), 10);
  // The levels are the distinct values 10, 15 and 20. A step of 0 leaves one, and a value that is
  // not scalable has none.
  EXPECT_EQ(up.GetLevels(), 3);
  EXPECT_EQ(flat.GetLevels(), 1);
  EXPECT_EQ(fixed.GetLevels(), 0);
}

namespace {

struct Handed : CombatEffectData {
  bool ShouldBeForwarded() const override { return true; }
};
// Refuses to be forwarded, so it must be missing from a branch but present in a clone.
struct KeptData : CombatEffectData {
  bool ShouldBeForwarded() const override { return false; }
};

}  // namespace

TEST(CombatEffectParticipant, BranchesReceiveForwardedData) {
  CombatEffectParticipant participant(7, nullptr);
  const Ref<CombatEffectRadiusAreaData> handed = New<CombatEffectRadiusAreaData>(3.0f);
  const Ref<CombatEffectRadiusAreaData> second = New<CombatEffectRadiusAreaData>(4.0f);
  participant.AddCombatEffectData(handed);
  participant.AddCombatEffectData(second);
  participant.AddCombatEffectData(New<KeptData>());

  const Ref<CombatEffectParticipant> branch = participant.CreateBranchParticipant();
  EXPECT_EQ(branch->EffectID(), 7);
  // Both areas have the same class; the one added first is found, as the order is kept.
  EXPECT_EQ(branch->GetDataByType<CombatEffectRadiusAreaData>(), handed);
  EXPECT_EQ(branch->GetForwardedDataByType<CombatEffectRadiusAreaData>(), handed.Get());
  EXPECT_FALSE(branch->GetDataByType<KeptData>());

  const auto clone = As<CombatEffectParticipant>(participant.Clone());
  ASSERT_TRUE(clone);
  EXPECT_TRUE(clone->GetDataByType<KeptData>());
  // The clone was not created as a branch, so it has no forwarded data, although the original
  // holds two areas.
  EXPECT_FALSE(clone->GetForwardedDataByType<CombatEffectRadiusAreaData>());
}

}  // namespace qorv
