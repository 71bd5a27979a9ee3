// The player of a running game: combines the record, the home town and the world map, and implements the rules that
// involve several of them, such as the rewards of a town level. The client creates a new instance whenever it loads the
// home town.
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

  // Creates only the town and its grids. Call PostConstructInit afterwards.
  PlayerInstance(Ref<PlayerData> a_data, GameInstance* a_game, std::string a_playerHandleID);
  ~PlayerInstance() override;
  // Initialises the town, the map and the live events. Returns false and logs the error on failure; the player may then
  // be partly initialised.
  bool PostConstructInit();

  int32_t TownLevel() const;   // 0 without a town
  TownArmyList* Army() const;  // may be null
  int32_t GoldBalance() const;
  bool CompletedTutorialOnLogin() const { return m_completedTutorialOnLogin; }

  // --- Building limits ---
  int32_t GetMaxBuildingCount(int32_t a_buildingTemplateID) const;
  bool IsBuildingUnlocked(int32_t a_templateID) const { return GetMaxBuildingCount(a_templateID) > 0; }
  void IncrementMaxBuildingCount(int32_t a_buildingTemplateID, int32_t a_increase);
  void UnlockBuildingAppearance(int32_t a_buildingTemplateID, int32_t a_appearanceTemplateID);
  bool IsBuildingAppearanceUnlocked(int32_t a_buildingTemplateID, int32_t a_appearanceTemplateID) const;
  void IncreaseMaxWallCount(WallType a_shape, int32_t a_count);
  int32_t GetMaxWallCount(WallType a_shape) const;

  void MarkQuestComplete(const QuestTemplate& a_quest);
  // Grants the rewards of the levels after a_startingLevel, up to and including a_endingLevel. Unlocks the live events
  // if their level is reached.
  void UpdatePlayerDataForLevels(int32_t a_startingLevel, int32_t a_endingLevel);

  // --- Points of interest ---
  void HandlePOICompletion(int32_t a_starsAwarded, int32_t a_bestTime, int32_t a_poiID, int32_t a_maxStars,
                           bool a_victory);
  bool IsActivePeriodicPOI(const MapPOITemplate& a_template) const;
  void UpdatePeriodicPOICompletionState(const MapPOITemplate& a_template, bool a_victory);

  // --- Live events ---
  void UnlockQorvEvents();
  void HandleQorvEventMissionEvent(ServerShared::EventParticipant& a_event);
  // These have no effect before the first call of PostConstructInit.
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
  Ref<TownInstance> Town;  // null if the record has no town
  std::string PlayerHandleID;
  Ref<WorldMapInstance> Map;

 private:
  void CheckQuests();

  Ref<QorvEventRequestManager> m_eventRequestManager;
  bool m_completedTutorialOnLogin = false;
};

}  // namespace qorv
