// Lists the rewards of all ranks, town levels and meteors in three tabs. Only visible rows are created.
#pragma once

#include <map>
#include <set>

#include "ui/base/QorvBaseUI.h"

namespace qorv {

class Label;
class Picture;
class Routine;
class RowList;
class ScreenRect;

class RankRewardsDetailsUI final : public QorvBaseUI {
  QORV_TYPE(RankRewardsDetailsUI, QorvBaseUI)
 public:
  enum class TabType : int32_t { Rank, Town, Meteor };
  static constexpr int32_t MAX_BAND = 10;

  RankRewardsDetailsUI();
  ~RankRewardsDetailsUI() override;
  static RankRewardsDetailsUI* Instance() { return s_instance.Get(); }  // null if the screen is not open

  void SwitchTabs(TabType a_type, bool a_waitForInit);
  void OnRankTab() { SwitchTabs(TabType::Rank, false); }
  void OnTownTab() { SwitchTabs(TabType::Town, false); }
  void OnMeteorTab() { SwitchTabs(TabType::Meteor, false); }
  TabType TabInfoType() const { return m_tabType; }

  int32_t Band() const { return m_currentBand; }
  void SetBand(int32_t a_band);
  void RefreshView(int32_t a_band);
  void RefreshLevel(int32_t a_level);

  // Called by the rows.
  int32_t GetPoisUnlockedForLevel(int32_t a_townLevel) const;
  void RememberView(int32_t a_bandLevel, bool a_isUnitView);

  void OnCloseButtonClicked() { BaseClose(true); }

  void OnCreated() override;
  void OnStarted() override;
  void OnDestroyed() override;

 private:
  int32_t RowCount() const;
  int OwnRow() const;
  Routine ShowRowsCR(bool a_waitForInit);
  void OnDisplayChanged();
  Routine FitToDisplayCR(bool a_showsOwnRow);
  void FitWindow();

  static Ref<RankRewardsDetailsUI> s_instance;

  // Set by the .tree file.
  Ref<ScreenRect> m_window;
  Ref<RowList> m_entryList;
  Ref<SceneObject> m_townTabActive;
  Ref<SceneObject> m_townTabInactive;
  Ref<SceneObject> m_rankTabActive;
  Ref<SceneObject> m_rankTabInactive;
  Ref<SceneObject> m_meteorTabActive;
  Ref<SceneObject> m_meteorTabInactive;
  Ref<Label> m_townTabLevelActive;
  Ref<Label> m_townTabLevelInactive;
  Ref<Picture> m_rankTabImage;
  Ref<Picture> m_rankActiveTabImage;

  // Number of map locations by the town level that unlocks them, without those that appear only periodically.
  std::map<int32_t, int32_t> m_poiLevelUnlockMap;
  std::set<int32_t> m_safeViews;  // ranks whose row the player has switched from units to safes
  int32_t m_currentBand = -1;
  TabType m_tabType = TabType::Rank;
};

}  // namespace qorv
