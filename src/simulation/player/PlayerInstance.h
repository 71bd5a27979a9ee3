// The live player of one game: the record, the home town and the world map, and the rules that span them: what a town
// level brings, what may be built, which points are open. The client makes one after start-up, and a new one whenever
// the home town is loaded again.
#pragma once

#include <cstdint>
#include <string>

#include "foundation/Ref.h"

namespace qorv {

class GameInstance;
class LogSubSystem;
class MapPOITemplate;
class PlayerData;
class QorvEventRequestManager;
class QuestTemplate;
class TownArmyList;
class TownInstance;
class WorldMapInstance;
enum class WallType : int32_t;
namespace ServerShared {
class EventParticipant;
}

class PlayerInstance : public Object {
  QORV_TYPE(PlayerInstance, Object)
 public:
  static LogSubSystem& SubSys;

  // Makes the town and its grids, and nothing else yet.
  PlayerInstance(Ref<PlayerData> a_data, GameInstance* a_game, std::string a_playerHandleID);
  ~PlayerInstance() override;
  // Turns the record into a playable state. False: something failed half-way; it stands in the log.
  bool PostConstructInit();

  int32_t TownLevel() const;   // 0 without a town
  TownArmyList* Army() const;  // may be none
  int32_t GoldBalance() const;
  bool CompletedTutorialOnLogin() const { return m_completedTutorialOnLogin; }

  // --- What may be built ---
  int32_t GetMaxBuildingCount(int32_t a_buildingTemplateID) const;
  bool IsBuildingUnlocked(int32_t a_templateID) const { return GetMaxBuildingCount(a_templateID) > 0; }
  void IncrementMaxBuildingCount(int32_t a_buildingTemplateID, int32_t a_increase);
  void UnlockBuildingAppearance(int32_t a_buildingTemplateID, int32_t a_appearanceTemplateID);
  bool IsBuildingAppearanceUnlocked(int32_t a_buildingTemplateID, int32_t a_appearanceTemplateID) const;
  void IncreaseMaxWallCount(WallType a_shape, int32_t a_count);
  int32_t GetMaxWallCount(WallType a_shape) const;

  void MarkQuestComplete(const QuestTemplate& a_quest);
  // Grants what the levels above the first, up to the second one, bring; live events begin at one of them.
  void UpdatePlayerDataForLevels(int32_t a_startingLevel, int32_t a_endingLevel);

  // --- Points of interest ---
  void HandlePOICompletion(int32_t a_starsAwarded, int32_t a_bestTime, int32_t a_poiID, int32_t a_maxStars,
                           bool a_victory);
  bool IsActivePeriodicPOI(const MapPOITemplate& a_template) const;
  void UpdatePeriodicPOICompletionState(const MapPOITemplate& a_template, bool a_victory);

  // --- Live events ---
  void UnlockQorvEvents();
  void HandleQorvEventMissionEvent(ServerShared::EventParticipant& a_event);
  // Nothing happens before the first PostConstructInit.
  void StartAllQorvEventSyncListeners();
  void CancelAllQorvEventSyncListeners();
  void RequestMissionEventSync();
  void PauseEventSyncRequests();
  void ResumeEventSyncRequests();
  void CSRRequestForceEventActive(int32_t a_eventTemplateID, int32_t a_activeTimeInMin, int32_t a_graceTimeInMin);
  void CSRRequestModifyEventActiveTime(int32_t a_eventTemplateID, int32_t a_activeTimeInMin, int32_t a_graceTimeInMin);
  void CSRForceDecreaseStartTime(int32_t a_eventTemplateID, int32_t a_days);

  GameInstance* Game;
  Ref<PlayerData> Data;
  Ref<TownInstance> Town;  // none when the record has no town
  std::string PlayerHandleID;
  Ref<WorldMapInstance> Map;

 private:
  void CheckQuests();

  Ref<QorvEventRequestManager> m_eventRequestManager;
  bool m_completedTutorialOnLogin = false;
};

}  // namespace qorv
