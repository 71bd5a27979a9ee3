// The templates of reward bars. Activities earn points, and points lead to breakpoints with rewards.
#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "foundation/types/Enums.h"
#include "simulation/game/CoreManager.h"

namespace qorv {

class LocalizationText;
namespace ServerShared {
class ResultList;
}

// OnPostLoad must run before breakpoints or displays are looked up, because it establishes the
// order of m_breakpoints and fills m_displayMap.
class RewardProgressBarTemplate : public Object {
  QORV_TYPE(RewardProgressBarTemplate, Object)
 public:
  static constexpr const char* ACTIVTY_DESCRIPTION_TABLE = "RewardActivityDescriptions";
  static constexpr const char* BREAKPOINT_DESCRIPTION_TABLE = "RewardBreakpointBannerText";
  static constexpr const char* STRING_KEY_FORMAT = "0000";
  static constexpr const char* REWARD_INDEX_KEY_FORMAT = "000";

  enum class DisplayState : int32_t { None, Big };
  enum class ActivityResetInterval : int32_t { None, Never, Daily };

  class RewardBreakpoint : public Object {
    QORV_TYPE(RewardBreakpoint, Object)
   public:
    // The points at which the breakpoint is reached. Progress equal to the value already counts.
    int32_t m_value = 0;
    std::vector<int32_t> m_rewardIDs;
  };
  class RewardBreakpointDisplay : public Object {
    QORV_TYPE(RewardBreakpointDisplay, Object)
   public:
    // Defined in the .cpp file, where LocalizationText is a complete type. Here it is only
    // declared, and destroying a Ref can need the full definition.
    RewardBreakpointDisplay();
    ~RewardBreakpointDisplay() override;
    DisplayState m_displayState = DisplayState::None;
    // The key of this display in m_displayMap, so it should be unique within a bar.
    int32_t m_breakpointIndex = 0;
    Ref<LocalizationText> m_bannerText;
  };
  class Activity : public Object {
    QORV_TYPE(Activity, Object)
   public:
    Activity();
    ~Activity() override;
    int32_t GetID() const;
    int32_t CompletionLimit() const;
    // With a limit of 3, the counts 0, 1 and 2 pass and 3 does not. Without a limit requirement,
    // every count below the largest int32_t passes.
    bool CanContinue(int32_t a_completeCount) const { return a_completeCount < CompletionLimit(); }

    // More than a label: GetID hashes it and IsValidActivity compares it exactly, including case.
    // Two activities with the same name would share an id.
    std::string m_debugName;
    ActivityResetInterval m_resetInterval = ActivityResetInterval::None;
    Ref<ServerShared::ResultList> m_results;  // run for every mission event
    int32_t m_goal = 0;
    int32_t m_progressAmt = 0;  // points for reaching the goal
    Ref<LocalizationText> m_description;
    int32_t m_iconTID = 0;
    Enums::ActivitySource m_activitySource = Enums::ActivitySource::None;
  };

  void OnPostLoad();
  int32_t GetRewardBreakpointIndexForProgress(int32_t a_progress) const;  // the number of breakpoints reached
  // Takes the last breakpoint as the highest, which is certain only after OnPostLoad has sorted
  // them.
  int32_t GetMaximumProgress() const { return m_breakpoints.empty() ? 0 : m_breakpoints.back()->m_value; }
  bool IsValidActivity(std::string_view a_name) const;
  RewardBreakpointDisplay* GetBreakpointDisplay(int32_t a_index) const;  // may return null

  int32_t m_templateID = 0;
  std::string m_debugName;
  int32_t m_version = 0;
  // Ascending by m_value after OnPostLoad. Code that adds or changes breakpoints later must
  // restore this order.
  std::vector<Ref<RewardBreakpoint>> m_breakpoints;
  std::vector<Ref<Activity>> m_activities;
  std::vector<Ref<RewardBreakpointDisplay>> m_displayData;
  // Shares its objects with m_displayData. Later additions to that list don't appear here until
  // OnPostLoad runs again.
  std::map<int32_t, Ref<RewardBreakpointDisplay>> m_displayMap;
};
QORV_ENUM(RewardProgressBarTemplate::DisplayState)
QORV_ENUM(RewardProgressBarTemplate::ActivityResetInterval)

// The asset with the reward bars.
class RewardProgressBarManifestContainer : public TemplateObject {
  QORV_TYPE(RewardProgressBarManifestContainer, TemplateObject)
 public:
  std::vector<Ref<RewardProgressBarTemplate>> Templates;
};

class RewardProgressBarManager : public ManagerOf<RewardProgressBarManager> {
  QORV_TYPE(RewardProgressBarManager, CoreManager)
 public:
  static constexpr int32_t MANIFEST_TID = 1091358736;

  // ActivityIconData assigns icons to these types.
  enum class ActivityRequirementType : int32_t {
    // The values are implicit and start at 0, so a type inserted in the middle renumbers those
    // after it. A new type also needs an entry in the QORV_MEMBERS list in the .cpp file.
    None,
    GainLevel,
    CompletePOI,
    UpgradeCitizen,
    UpgradeTower,
    UpgradeCrystal,
    OpenSafe,
    OpenMeteor,
    EarnStars,
    EarnVictories,
    SpendGold,
    SpendTP,
    SendFriendInvite,
    AcceptFriendInvite,
    SendCloseFriendInvite,
    AcceptCloseFriendInvite,
    DonateToken,
    WatchReplay,
    CollectDefenseReward,
    CollectMissionGroup,
    GainRank,
    DonateMaxTokens,
    DestroyFactionTowers,
    UseFactionUnitsPVP,
    UseFactionUnitsMeteor,
    UseFactionUnitsEventMaps,
    AcquireMeteorFactionRegion,
    RequestFactionTokens,
    UseRandomFactionUnit,
    CollectCloseFriendReward,
    TowersUsedForDefenseReward,
    UseUnitInPVP,
    UseUnitInMeteorMap,
    EventRecycleCrystal,
    RequestTokens,
    RequestFactionUnitTokens,
    RequestFactionTowerTokens,
  };

  class RewardProgressBarManifest : public CoreManifest {
    QORV_TYPE(RewardProgressBarManifest, CoreManifest)
   public:
    bool InitFromAsset(TemplateObject* a_asset) override;
    // Must run again if Templates changes, since FindRewardProgressBar builds the dictionary only
    // when it has no value.
    void OnPostLoad();
    std::vector<Ref<RewardProgressBarTemplate>> Templates;
    // No value means that the index has not been built yet, while an empty map means that there
    // are no bars.
    std::optional<std::map<int32_t, Ref<RewardProgressBarTemplate>>> Dictionary;  // the first of duplicates is used
  };

  RewardProgressBarManager();
  ~RewardProgressBarManager() override;
  void InitializeManager() override;
  // The manifest keeps its share of the bar, so a caller that outlives the manifest must hold a
  // Ref of its own.
  RewardProgressBarTemplate* FindRewardProgressBar(int32_t a_templateID) const;  // may return null

  Ref<RewardProgressBarManifest> Manifest;
};
QORV_ENUM(RewardProgressBarManager::ActivityRequirementType)

}  // namespace qorv
