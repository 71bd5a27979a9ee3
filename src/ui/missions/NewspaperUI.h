// The newspaper, which summarises recent news: attacks, rating, live events, offers, the guild, daily targets and tips.
// Some entries are always shown, the others rotate in one place. Opened by the town HUD.
#pragma once

#include <utility>
#include <vector>

#include "engine/routines/Routine.h"
#include "engine/view/Color32.h"
#include "ui/base/QorvBaseUI.h"

namespace qorv {

class BattleRecordPvP;
class GuildSafePackage;
class Item;
class Label;
class LocalizationText;
class MapPOITemplate;
class NewspaperEntry;
class QorvEventInstance;
class QorvEventThermometerComponentInstance;
class Value;

class NewspaperUI final : public QorvBaseUI {
  QORV_TYPE(NewspaperUI, QorvBaseUI)
 public:
  using Events = std::vector<Ref<QorvEventInstance>>;

  static constexpr Color32 ScoreIncreaseColor{8, 255, 0};
  static constexpr Color32 ScoreDecreaseColor{255, 0, 0};

  NewspaperUI();
  ~NewspaperUI() override;

  void SetOpenedFromButton(bool a_openedFromButton) { m_openedFromButton = a_openedFromButton; }
  // a_closedSource: the screen that opens next, for analytics
  void ClosePanel(const std::string& a_closedSource);
  void CloseUI(bool a_force) override;  // called by the back key
  void RefreshPanel(NewspaperEntry* a_entry);
  static void CloseOpen();  // closes any open newspaper immediately

  // Shows the number in the colour for an increase or a decrease.
  static void ShowChange(const Ref<Label>& a_label, const Value& a_change);

  // --- News ---
  static BattleRecordPvP* GetLatestDefenseReport();  // may be null
  static Events GetCompletedEvents();                // events in their grace period
  static Events GetEventsStartingToday();
  static Events GetEventsEndingToday();
  static Events GetActiveEvents();
  static Events GetPreviewEvents();
  // Reward bars, each with the index of a step whose reward can be collected.
  static std::vector<std::pair<Ref<QorvEventThermometerComponentInstance>, int32_t>> GetUncollectedRewards();
  static int32_t GetTotalELOChange();
  static int32_t GetAttackELOChange();
  static int32_t GetDefenseELOChange();
  static float GetTotalStarAvgChange();
  static float GetAttackStarAvgChange();
  static float GetDefenseStarAvgChange();
  static bool PlayerInGuild();
  static GuildSafePackage* GetGuildSafe();  // may be null
  static bool HasDMOffers();
  static std::vector<Ref<Item>> GetActiveDMs();
  static std::vector<Ref<MapPOITemplate>> GetActivePeriodicPOIs();

  void OnCreated() override;
  void OnEnabled() override;

 private:
  void Init();
  void SetupRotatingEntries();
  void OnGuildSafeUpdated();
  void OnGuildLost();
  Routine FollowGuildCR();
  void SetCallbacks(NewspaperEntry& a_entry);
  Routine RotateEntriesCR();
  Routine RotateTipsCR();

  // Set by the .tree file.
  std::vector<Ref<NewspaperEntry>> m_rotatingEntries;
  Ref<NewspaperEntry> m_defaultRotatingEntry;
  std::vector<Ref<NewspaperEntry>> m_alwaysOnEntries;
  Ref<Label> m_tipText;
  float m_rotateDelaySeconds = 5;
  float m_tipRotateDelaySeconds = 5;
  std::vector<Ref<LocalizationText>> m_tipsLT;

  std::vector<Ref<NewspaperEntry>> m_activeRotatingEntries;
  int32_t m_rotateIDX = 0;
  int32_t m_currentTipIDX = 0;
  bool m_openedFromButton = true;
  RoutineHandle m_rotateCR;
};

}  // namespace qorv
