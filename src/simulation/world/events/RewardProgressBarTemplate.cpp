/*
 * Registers the reward bar types with the type descriptions, turns points into breakpoint counts
 * and finds bars by template id. The manager loads its manifest while it is constructed. The
 * manifest's OnPostLoad prepares each bar and indexes it by id, and FindRewardProgressBar runs
 * that step itself if there is no index yet. Preparing a bar sorts its breakpoints by points, and
 * the lookup by progress depends on that order.
 */
#include "simulation/world/events/RewardProgressBarTemplate.h"

#include <algorithm>
#include <limits>

#include "foundation/collections/FindIn.h"
#include "foundation/ids/HashAlgorithms.h"
#include "foundation/json/JsonMarks.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "simulation/economy/rules/GameStateRequirements.h"
#include "simulation/economy/rules/RequirementList.h"
#include "simulation/economy/rules/ResultList.h"
#include "simulation/game/TakeList.h"

namespace qorv {

QORV_DESCRIBE_ENUM(RewardProgressBarTemplate::DisplayState) {
  type.In<RewardProgressBarTemplate>();
  QORV_MEMBERS(RewardProgressBarTemplate::DisplayState, None, Big);
}
QORV_DESCRIBE_ENUM(RewardProgressBarTemplate::ActivityResetInterval) {
  type.In<RewardProgressBarTemplate>();
  QORV_MEMBERS(RewardProgressBarTemplate::ActivityResetInterval, None, Never, Daily);
}
// m_displayMap is not among the fields, since OnPostLoad derives it from m_displayData. OnPostLoad
// isn't registered here either, so a bar relies on the manifest to call it.
QORV_DESCRIBE(RewardProgressBarTemplate) {
  QORV_FIELDS(m_templateID, m_debugName, m_version, m_breakpoints, m_activities, m_displayData);
}
QORV_DESCRIBE(RewardProgressBarTemplate::RewardBreakpoint) {
  type.In<RewardProgressBarTemplate>();
  QORV_FIELDS(m_value, m_rewardIDs);
}
QORV_DESCRIBE(RewardProgressBarTemplate::RewardBreakpointDisplay) {
  type.In<RewardProgressBarTemplate>();
  QORV_FIELDS(m_displayState, m_breakpointIndex, m_bannerText);
}
QORV_DESCRIBE(RewardProgressBarTemplate::Activity) {
  type.In<RewardProgressBarTemplate>();
  QORV_FIELDS(m_debugName, m_resetInterval, m_results, m_goal, m_progressAmt, m_description, m_iconTID,
              m_activitySource);
}
QORV_DESCRIBE(RewardProgressBarManifestContainer) {
  QORV_FIELDS(Templates);
}
QORV_DESCRIBE_ENUM(RewardProgressBarManager::ActivityRequirementType) {
  type.In<RewardProgressBarManager>();
  QORV_MEMBERS(RewardProgressBarManager::ActivityRequirementType, None, GainLevel, CompletePOI, UpgradeCitizen,
               UpgradeTower, UpgradeCrystal, OpenSafe, OpenMeteor, EarnStars, EarnVictories, SpendGold, SpendTP,
               SendFriendInvite, AcceptFriendInvite, SendCloseFriendInvite, AcceptCloseFriendInvite, DonateToken,
               WatchReplay, CollectDefenseReward, CollectMissionGroup, GainRank, DonateMaxTokens, DestroyFactionTowers,
               UseFactionUnitsPVP, UseFactionUnitsMeteor, UseFactionUnitsEventMaps, AcquireMeteorFactionRegion,
               RequestFactionTokens, UseRandomFactionUnit, CollectCloseFriendReward, TowersUsedForDefenseReward,
               UseUnitInPVP, UseUnitInMeteorMap, EventRecycleCrystal, RequestTokens, RequestFactionUnitTokens,
               RequestFactionTowerTokens);
}
QORV_DESCRIBE(RewardProgressBarManager) {}
QORV_DESCRIBE(RewardProgressBarManager::RewardProgressBarManifest) {
  type.In<RewardProgressBarManager>();
  QORV_FIELDS(Templates);
  type.Method("OnPostLoad", &Self::OnPostLoad).With(New<JsonAfterRead>());
}

RewardProgressBarTemplate::RewardBreakpointDisplay::RewardBreakpointDisplay() = default;
RewardProgressBarTemplate::RewardBreakpointDisplay::~RewardBreakpointDisplay() = default;
RewardProgressBarTemplate::Activity::Activity() = default;
RewardProgressBarTemplate::Activity::~Activity() = default;

// The id is computed from m_debugName on each call, so renaming an activity gives it a new id and
// anything keyed by the old one no longer matches.
int32_t RewardProgressBarTemplate::Activity::GetID() const {
  return HashAlgorithms::MakeStringID(m_debugName);
}

// The limit is a requirement of the first result.
int32_t RewardProgressBarTemplate::Activity::CompletionLimit() const {
  // The results, the first result and its requirements may each be missing. A gap leaves limit
  // null, which yields the largest int32_t, in effect no limit.
  const ServerShared::Result* first = m_results ? m_results->GetResult(0) : nullptr;
  ServerShared::RequirementList* conditions = first ? first->m_ResultRequirements.Get() : nullptr;
  const auto* limit = conditions ? conditions->GetRequirementOfType<ReqRewardActivityCompleteLimit>() : nullptr;
  return limit ? limit->Limit : std::numeric_limits<int32_t>::max();
}

void RewardProgressBarTemplate::OnPostLoad() {
  // The sort is stable, so breakpoints with equal values keep their order. It doesn't adjust
  // m_breakpointIndex in the display data when breakpoints change places.
  std::ranges::stable_sort(m_breakpoints, {}, &RewardBreakpoint::m_value);
  // emplace doesn't overwrite, so without this a second run would keep the displays of the first.
  // Of two displays with the same index, the earlier one is used.
  m_displayMap.clear();
  for (const auto& display : m_displayData) m_displayMap.emplace(display->m_breakpointIndex, display);
}

// The index of the first breakpoint above a_progress equals the number of those at or below it.
// With the values 10, 20 and 50, a progress of 9 gives 0 and 20 gives 2. A progress of 50 gives 3,
// the size of the list, which is not a valid index.
int32_t RewardProgressBarTemplate::GetRewardBreakpointIndexForProgress(int32_t a_progress) const {
  const auto next =
      std::ranges::find_if(m_breakpoints, [&](const auto& a_point) { return a_point->m_value > a_progress; });
  return static_cast<int32_t>(next - m_breakpoints.begin());
}

bool RewardProgressBarTemplate::IsValidActivity(std::string_view a_name) const {
  return std::ranges::any_of(m_activities, [&](const auto& a_activity) { return a_activity->m_debugName == a_name; });
}

RewardProgressBarTemplate::RewardBreakpointDisplay* RewardProgressBarTemplate::GetBreakpointDisplay(
    int32_t a_index) const {
  return FindIn(m_displayMap, a_index);
}

bool RewardProgressBarManager::RewardProgressBarManifest::InitFromAsset(TemplateObject* a_asset) {
  return TakeList(*this, Templates, a_asset, &RewardProgressBarManifestContainer::Templates);
}

void RewardProgressBarManager::RewardProgressBarManifest::OnPostLoad() {
  // The optional now has a value even if Templates is empty, so later lookups don't repeat this
  // work. Entries of an earlier run are dropped.
  Dictionary.emplace();
  for (const auto& bar : Templates) {
    bar->OnPostLoad();
    Dictionary->emplace(bar->m_templateID, bar);
  }
}

RewardProgressBarManager::RewardProgressBarManager() {
  // During construction the virtual call resolves to this class's version, so an override in a
  // derived class would not run here.
  InitializeManager();
}
RewardProgressBarManager::~RewardProgressBarManager() = default;

void RewardProgressBarManager::InitializeManager() {
  Manifest = LoadManifestJSON<RewardProgressBarManifest>(MANIFEST_TID);
}

RewardProgressBarTemplate* RewardProgressBarManager::FindRewardProgressBar(int32_t a_templateID) const {
  if (!Manifest) return nullptr;
  // This covers a manifest whose OnPostLoad has not run. It also sorts the breakpoints, so the
  // returned bar is ready for lookups by progress.
  if (!Manifest->Dictionary) Manifest->OnPostLoad();
  return FindIn(*Manifest->Dictionary, a_templateID);
}

}  // namespace qorv
