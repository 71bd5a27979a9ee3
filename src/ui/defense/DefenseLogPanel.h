// The list of attacks on the player's town: who came, how it ended, with the replay and the way to pay it back. The
// second tab of the defence screen.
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
  // The latest attack first.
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
  // Where the player was when a replay began, to bring him back there.
  static inline WORLDMAP_STATE ReplayStartLocation = WORLDMAP_STATE::CLOSED;

  DefenseLogPanel();
  ~DefenseLogPanel() override;

  static bool HasActions();   // an attack that was not seen yet
  static bool HasActions2();  // a crate that waits

  void SetupPanel(DefenseRewardsUI* a_parent);
  void ScrollToTop();
  void Clear();
  void OnTestDefensesButtonClicked();
  void CloseButtonClicked();

  void OnStarted() override;
  void OnCreated() override;
  void OnDisabled() override;
  void OnDestroyed() override;

 private:
  void CreateRecords();
  void SortRecords();
  void OnWordsUpdated();
  void RecordRemoved(DefenseLogEntry* a_entry);
  Routine AllowTapsCR();

  // Set in the tree.
  Ref<ScrollView> m_scrollRect;
  Ref<SceneObject> m_listAttachObj;
  Ref<SceneObject> m_noRecapsPrompt;
  Ref<SceneObject> m_defenseRewardsNotice;
  int32_t m_DefenseLogRecordTID = 0;

  std::vector<Ref<DefenseLogEntry>> m_battleRecords;
  std::vector<Ref<SceneObject>> m_rows;  // also of records that cannot be shown
  Ref<DefenseRewardsUI> m_parent;
};

}  // namespace qorv
