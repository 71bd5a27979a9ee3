// The stage of this game: its cinematics play in the town of a battle, before the fight (intro) or after it (outro).
// Its actors are units of the simulation that do only what they are told; it turns and moves the towers that stand
// there, shows what is said one bubble at a time, and shows the scene through shots with a camera of their own.
//
//   stage->ActionTimelineBehavior()->ResetDefaultSet(a_cinematicID);
//   stage->SetActorList({{.TemplateID = 3, .Name = "Guest"}});
//   stage->Initialize();
//   stage->Play();
//
// When it is over, however it ended, camera, light and town are as before. The bodies stand in QorvCinematicsStage.cpp
// (its life, dialogs), StageActors.cpp (actors, objects, towers) and StageCamera.cpp.
#pragma once

#include <optional>

#include "cinematics/stage/CinematicsStage.h"
#include "foundation/math/FixedVectors.h"
#include "foundation/math/IntVector2.h"
#include "simulation/world/CinematicActorEntry.h"

namespace qorv {

class BuildingInstance;
class CinematicDialogWindow;
class QorvCinematicActorMoveData;
class QorvCinematicActorTurnData;
class SpecificSoundGroup;
class TowerClientData;
class TowerControl;
class UnitInstance;

// Where a bubble stands on the screen, and where its tail points.
enum class DialogPosition : int32_t {
  TopLeft,
  TopCenter,
  TopRight,
  MiddleLeft,
  MiddleCenter,
  MiddleRight,
  BottomLeft,
  BottomCenter,
  BottomRight,
};
QORV_ENUM(DialogPosition)
enum class DialogTextOrientation : int32_t { Right, Left, Top, Right_TailTop, Left_TailTop, Top_TailLeft };
QORV_ENUM(DialogTextOrientation)

// Something that is said. The action that asked for it looks here whether it is over.
class CinematicDialogEntry final : public Object {
  QORV_TYPE(CinematicDialogEntry, Object)
 public:
  CinematicDialogEntry();
  ~CinematicDialogEntry() override;

  bool Completed() const;

  int32_t m_portraitTID = 0;  // 0: none
  std::string m_dialogText;
  std::string m_speakerName;
  float m_duration = -1;  // up to 0 it waits for the player
  float m_endTime = 0;    // on the game clock; 0: not shown yet, -1: when the player goes on
  Ref<CinematicDialogWindow> m_window;
  DialogPosition m_position = DialogPosition::TopLeft;
  Vector2 m_offset;
  DialogTextOrientation m_textOrientation = DialogTextOrientation::Right;
  std::vector<Ref<SpecificSoundGroup>> m_sounds;
};

class QorvCinematicsStage final : public CinematicsStage {
  QORV_TYPE(QorvCinematicsStage, CinematicsStage)
 public:
  static constexpr FixedVector3 TILE_CENTER_OFFSET{5.5f, 0.0f, 5.5f};
  static constexpr const char* LOOKAT_XFORM_NAME = "CameraLookAt";
  static constexpr int32_t CINEMATIC_DIALOG_TID = 2064728196;

  QorvCinematicsStage();
  ~QorvCinematicsStage() override;

  bool DestroyOnComplete = false;
  void SetActorList(std::vector<CinematicActorEntry> a_actorList) { m_cinematicActors = std::move(a_actorList); }
  void Initialize() override;
  // What is on it stays until the summary of the fight covers it.
  void PlayOutro();

  // Of the layout's tiles: their rows go towards -z.
  static FixedVector3 ConvertPOITilePositionToWorldPosition(IntVector2 a_tilePosition);

  // --- Actors. Those that are not there do nothing, and give none ---
  UnitInstance* FindActor(const std::string& a_actorName) const;
  void SpawnActorAtLocation(const std::string& a_actorName, IntVector2 a_tilePosition);
  void DespawnActor(const std::string& a_actorName);
  // In tiles a second; without a speed it walks as it always does.
  Ref<QorvCinematicActorMoveData> MoveActorToLocation(const std::string& a_actorName, IntVector2 a_tilePosition,
                                                      bool a_useRoads, FixedValue a_speed);
  Ref<QorvCinematicActorTurnData> TurnActorToFaceTile(const std::string& a_actorName, IntVector2 a_tilePosition);
  Ref<QorvCinematicActorTurnData> TurnActorToFaceBuilding(const std::string& a_actorName, int32_t a_buildingID);
  Ref<QorvCinematicActorTurnData> TurnActorToFaceActor(const std::string& a_sourceActor,
                                                       const std::string& a_targetActor, bool a_symmetric);
  void PlayAnimationOnActor(const std::string& a_actorName, const std::string& a_animationName);
  void EnableCombatModeOnActor(const std::string& a_actorName, bool a_enabled);

  // --- Objects of the stage's list ---
  void SpawnObjectAtLocation(const std::string& a_objectName, IntVector2 a_tilePosition);
  void SpawnObjectAtTransform(const std::string& a_objectName, const std::string& a_transformName);
  void SpawnObjectAtActor(const std::string& a_objectName, const std::string& a_actorName, Vector3 a_positionOffset,
                          Vector3 a_rotationOffset);
  void DespawnObject(const std::string& a_objectName) { DestroyObject(a_objectName); }

  // --- Towers, by the ids of their buildings. Aiming gives the ticks that it takes ---
  void ActivateTower(int32_t a_towerID);
  int32_t TowerTargetActor(int32_t a_towerID, const std::string& a_actorName);
  int32_t TowerTargetTile(int32_t a_towerID, IntVector2 a_tilePosition);
  void TowerPlayAnimation(int32_t a_towerID, const std::string& a_animationName);

  // --- Dialogs, one after the other ---
  Ref<CinematicDialogEntry> EnqueueDialog(Ref<CinematicDialogEntry> a_dialog);  // none without a text
  void DismissActiveDialog();
  bool IsActiveDialog(const CinematicDialogWindow* a_dialog) const;
  static bool IsRight(DialogPosition a_position);
  static bool IsRight(DialogTextOrientation a_orientation);
  static bool IsTop(DialogPosition a_position) { return a_position <= DialogPosition::TopRight; }
  // From the middle of the screen, whose half size is given.
  static Vector2 PlaceOfDialog(DialogPosition a_position, Vector2 a_half, float a_side, float a_top, float a_bottom);

  // --- The camera. Angles are those of a 16:9 screen: others see as much from side to side ---
  void SpawnCameraShot(int32_t a_shotTID, bool a_useVerticalFoV);
  void DespawnActiveCameraShot();
  void InterpolateMainCameraFOV(float a_goalFOV, float a_duration, const std::string& a_easingKey);
  void LookAtActor(const std::string& a_actorName, const std::string& a_easingKey, float a_duration);
  static void SetFOV(Camera& a_cam, float a_desiredFOV);

  void OnFrame() override;
  void OnDestroyed() override;

 private:
  struct FOVInterpolationData {
    float m_startingFOV;
    float m_goalFOV;
    float m_duration;
    const Curve* m_easing;
    float m_timer;
  };

  bool IsClientReady() const override;
  void InitClient() override;
  void OnCinematicComplete() override;
  SceneObject* TakeCamera() override;
  void ReturnCamera();
  Routine WaitForSummaryCR();
  void CinematicCompleteCleanUp();
  void LetGo();

  SceneObject* SpawnObject(const std::string& a_objectName);
  static TowerControl* FindTower(int32_t a_towerID);
  static TowerClientData* FindTowerView(int32_t a_towerID);
  void StepFOV();
  void StepDialogs();
  void ShowDialog(CinematicDialogEntry& a_dialog);
  void PlaceDialog(const CinematicDialogEntry& a_dialog);

  bool m_isOutro = false;
  Ref<SceneObject> m_canvasTransform;
  std::vector<Ref<CinematicDialogEntry>> m_dialogQueue;
  Vector2 m_dialogAt;  // where the open one was placed
  std::vector<CinematicActorEntry> m_cinematicActors;
  std::map<std::string, Ref<UnitInstance>> m_activeActors;
  std::optional<FOVInterpolationData> m_activeFOVInterpolation;
  Ref<SceneObject> m_activeShot;
  bool m_hasCamera = false;
  Vector3 m_cameraPlace;  // where it was taken
  Quaternion m_cameraTurn;
};

}  // namespace qorv
