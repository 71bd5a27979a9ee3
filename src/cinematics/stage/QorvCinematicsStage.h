// The stage for the cinematics of this game. They play in the town of a fight, before it (intro) or after it (outro).
// The actors are units of the simulation that only do what the timeline requires. The stage can also turn and animate
// the towers of the town, show speech bubbles one at a time, and show separate scenes with their own camera (camera
// shots).
//
//   stage->ActionTimelineBehavior()->ResetDefaultSet(a_cinematicID);
//   stage->SetActorList({{.TemplateID = 3, .Name = "Guest"}});
//   stage->Initialize();
//   stage->Play();
//
// When a cinematic has ended for any reason, the stage restores the camera and the light, and removes its actors and
// objects. The implementation is in QorvCinematicsStage.cpp (playing and dialogs), StageActors.cpp (actors, objects and
// towers) and StageCamera.cpp.
#pragma once

#include <optional>

#include "cinematics/stage/CinematicsStage.h"
#include "foundation/math/FixedVectors.h"
#include "foundation/math/IntVector2.h"
#include "simulation/world/CinematicActorEntry.h"

namespace qorv {

class CinematicDialogWindow;
class QorvCinematicActorMoveData;
class QorvCinematicActorTurnData;
class SpecificSoundGroup;
class TowerClientData;
class TowerControl;
class UnitInstance;

// The position of a speech bubble on the screen, and the arrangement of its text and tail.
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

// A speech bubble in the queue of the stage. The action that has created it waits for Completed.
class CinematicDialogEntry final : public Object {
  QORV_TYPE(CinematicDialogEntry, Object)
 public:
  CinematicDialogEntry();
  ~CinematicDialogEntry() override;

  bool Completed() const;

  int32_t m_portraitTID = 0;  // 0: none
  std::string m_dialogText;
  std::string m_speakerName;
  float m_duration = -1;  // seconds; 0 or less: until the player continues
  double m_endTime = 0;   // in Clock::Game() time; 0: not shown yet, -1: when the player continues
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
  // Plays the cinematic after a fight. At its end, actors and camera stay as they are until the combat summary covers
  // them.
  void PlayOutro();

  // Converts a tile of the point of interest's layout, whose rows go towards -z.
  static FixedVector3 ConvertPOITilePositionToWorldPosition(IntVector2 a_tilePosition);

  // --- Actors. If an actor does not exist, the functions do nothing or return null ---
  UnitInstance* FindActor(const std::string& a_actorName) const;
  void SpawnActorAtLocation(const std::string& a_actorName, IntVector2 a_tilePosition);
  void DespawnActor(const std::string& a_actorName);
  // a_speed is in tiles per second. If it is not above 0, the actor has its usual speed.
  Ref<QorvCinematicActorMoveData> MoveActorToLocation(const std::string& a_actorName, IntVector2 a_tilePosition,
                                                      bool a_useRoads, FixedValue a_speed);
  Ref<QorvCinematicActorTurnData> TurnActorToFaceTile(const std::string& a_actorName, IntVector2 a_tilePosition);
  Ref<QorvCinematicActorTurnData> TurnActorToFaceBuilding(const std::string& a_actorName, int32_t a_buildingID);
  Ref<QorvCinematicActorTurnData> TurnActorToFaceActor(const std::string& a_sourceActor,
                                                       const std::string& a_targetActor, bool a_symmetric);
  void PlayAnimationOnActor(const std::string& a_actorName, const std::string& a_animationName);
  void EnableCombatModeOnActor(const std::string& a_actorName, bool a_enabled);

  // --- Objects from m_objectPrefabs ---
  void SpawnObjectAtLocation(const std::string& a_objectName, IntVector2 a_tilePosition);
  void SpawnObjectAtTransform(const std::string& a_objectName, const std::string& a_transformName);
  void SpawnObjectAtActor(const std::string& a_objectName, const std::string& a_actorName, Vector3 a_positionOffset,
                          Vector3 a_rotationOffset);
  void DespawnObject(const std::string& a_objectName) { DestroyObject(a_objectName); }

  // --- Towers, identified by the ids of their buildings. The functions for aiming return the duration in ticks ---
  void ActivateTower(int32_t a_towerID);
  int32_t TowerTargetActor(int32_t a_towerID, const std::string& a_actorName);
  int32_t TowerTargetTile(int32_t a_towerID, IntVector2 a_tilePosition);
  void TowerPlayAnimation(int32_t a_towerID, const std::string& a_animationName);

  // --- Dialogs, shown one at a time ---
  Ref<CinematicDialogEntry> EnqueueDialog(Ref<CinematicDialogEntry> a_dialog);  // returns null if there is no text
  void DismissActiveDialog();
  bool IsActiveDialog(const CinematicDialogWindow* a_dialog) const;
  static bool IsRight(DialogPosition a_position);
  static bool IsRight(DialogTextOrientation a_orientation);
  static bool IsTop(DialogPosition a_position) { return a_position <= DialogPosition::TopRight; }
  // Returns a position relative to the centre of the screen. a_half is half the size of the screen; a_side, a_top and
  // a_bottom are offsets from its edges.
  static Vector2 PlaceOfDialog(DialogPosition a_position, Vector2 a_half, float a_side, float a_top, float a_bottom);

  // --- Camera ---
  void SpawnCameraShot(int32_t a_shotTID, bool a_useVerticalFoV);
  void DespawnActiveCameraShot();
  void InterpolateMainCameraFOV(float a_goalFOV, float a_duration, const std::string& a_easingKey);
  void LookAtActor(const std::string& a_actorName, const std::string& a_easingKey, float a_duration);
  // a_desiredFOV is for a 16:9 display. Other displays show the same horizontal range.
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
  void ReleaseAll();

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
  Vector2 m_dialogAt;  // where PlaceDialog has put the open dialog
  std::vector<CinematicActorEntry> m_cinematicActors;
  std::map<std::string, Ref<UnitInstance>> m_activeActors;
  std::optional<FOVInterpolationData> m_activeFOVInterpolation;
  Ref<SceneObject> m_activeShot;
  bool m_hasCamera = false;
  Vector3 m_cameraPlace;  // the view before the cinematic, restored at the end
  Quaternion m_cameraTurn;
};

}  // namespace qorv
