// The list of attacks on the player's town, with their results, replays, and buttons for revenge. It is the second tab
// of DefenseRewardsUI.
#pragma once

#include <vector>

#include "client/world/WorldMapClientManager.h"
#include "engine/routines/Routine.h"
#include "engine/scene/Component.h"

namespace qorv {

class DefenseLogEntry;
class DefenseRewardsUI;
class LogSubSystem;
class ScrollView;

class DefenseLogPanel final : public Component {
  QORV_TYPE(DefenseLogPanel, Component)
 public:
  // Sorts the latest attack first.
  struct DefenseLogEntrySorter {
    struct Key {
      double secondsSinceAttack;
      bool isWatched;
    };
    static Key KeyOf(const DefenseLogEntry& a_entry);
    static int32_t Compare(const Key& a_x, const Key& a_y);
    static int32_t Compare(const DefenseLogEntry& a_x, const DefenseLogEntry& a_y);
  };

  static LogSubSystem& SubSys;
  // Where the player was when the replay started. The player returns there afterwards.
  static inline WORLDMAP_STATE ReplayStartLocation = WORLDMAP_STATE::CLOSED;

  DefenseLogPanel();
  ~DefenseLogPanel() override;

  static bool HasActions();   // true if there is an attack that the player has not seen yet
  static bool HasActions2();  // true if there is a crate to open

  void SetupPanel(DefenseRewardsUI* a_parent);
  void ScrollToTop();
  void Clear();
  void OnTestDefensesButtonClicked();
  void CloseButtonClicked();

  void OnStarted() override;
  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnDestroyed() override;

 private:
  void CreateRecords();
  void SortRecords();
  void ShowNotices();
  void OnMessagesUpdated();
  void RecordRemoved(DefenseLogEntry* a_entry);
  Routine UpdateTimesCR();
  Routine AllowTapsCR();

  // Set by the .tree file.
  Ref<ScrollView> m_scrollRect;
  Ref<SceneObject> m_listAttachObj;
  Ref<SceneObject> m_noRecapsPrompt;
  Ref<SceneObject> m_defenseRewardsNotice;
  Ref<SceneObject> m_revengeNotice;  // says that leaving a duel is a defeat
  int32_t m_DefenseLogRecordTID = 0;

  std::vector<Ref<DefenseLogEntry>> m_battleRecords;
  std::vector<Ref<SceneObject>> m_rows;  // includes those of records that cannot be displayed
  Ref<DefenseRewardsUI> m_parent;
};

}  // namespace qorv
