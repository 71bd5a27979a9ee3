// The camera that renders 3D models into textures for screens: units, buildings, towers, artifacts and the mascot.
// There is only one view at a time; the caller that sets it up must call CleanUp when its screen closes.
//
//   UIRenderTextureCamera::Get().SetupUnitView(unit, false, false, false);
//   ...
//   UIRenderTextureCamera::Get().CleanUp();
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/routines/Routine.h"
#include "foundation/types/Enums.h"
#include "platform/instances/Singleton.h"
#include "simulation/economy/safes/DMBoosterManager.h"

namespace qorv {

class Animator;
class BuildingClientMeshData;
class BuildingTemplate;
class Camera;
class CameraPicture;
class LogSubSystem;
class UITokenModel;
class UnitTemplate;

class UIRenderTextureCamera final : public MonoSingleton<UIRenderTextureCamera> {
  QORV_TYPE(UIRenderTextureCamera, MonoSingleton<UIRenderTextureCamera>)
 public:
  static LogSubSystem& SubSys;

  UIRenderTextureCamera();
  ~UIRenderTextureCamera() override;

  void CleanUp();
  // For a screen that stays open below others: a_setUp is called now, or once the views of the screens above are
  // cleaned up, and again whenever another view was shown in between. Null: the screen no longer shows a view.
  void SetPersistentView(std::function<void()> a_setUp);

  // Shows a unit or building together with its secondary unit or building. Returns false if the template is null.
  bool SetupUnitView(const UnitTemplate* a_citTemplate, bool a_forceTownPrefab, bool a_useSafeOffset,
                     bool a_useDMOffset);
  bool SetupUnitView(const BuildingTemplate* a_buildingTemplate, bool a_useSafeOffset, bool a_useDMOffset);
  void SetupTeamView(const std::vector<const UnitTemplate*>& a_citTemplate, bool a_isQuest, bool a_useSafeOffset,
                     bool a_useDMOffset);
  void ShowArtifact(bool a_show, bool a_isDMOffer, Enums::RARITY a_rarity, DMBoosterTemplate::BoosterType a_type);

  // Shows or hides the mascot. Hiding it stops the camera at once, whatever a_secsDelay is: the texture keeps its last
  // picture.
  void ShowDidi(bool a_show, float a_secsDelay, bool a_isStore, bool a_isDMOffer);
  bool DidiLoaded() const { return m_didiLoaded; }
  void TriggerDidiCelebrate();

  // Sets animator parameters of the models that are shown.
  void TriggerUnitAnimation(const std::string& a_trigger, bool a_isBuilding);
  void TriggerUnitAnimation(const std::string& a_trigger, bool a_isBuilding, float a_secsDelay);
  Routine TriggerUnitAnimationAfterDelay(std::string a_trigger, bool a_isBuilding, float a_secsDelay);
  void SetBool(const std::string& a_boolName, bool a_bool, bool a_isBuilding);

  bool DestroyGameObjectOnQuit() const override { return false; }
  void OnCreated() override;

 private:
  // Selects the position of models: for safes, for offers, or else for inspection screens.
  struct Offsets {
    bool isSafe;
    bool isOffer;
  };

  void SwitchOn(bool a_isOn);
  void Clear();
  void ShowPersistentView();
  void BeginView(const Ref<CameraPicture>& a_target);
  void Add(SceneObject& a_model, SceneObject& a_point, const Offsets& a_offsets);
  void LoadUnitAtPoint(const UnitTemplate* a_template, const Ref<SceneObject>& a_point, bool a_forceTownPrefab,
                       const Offsets& a_offsets);
  void LoadUnitAtPoint(const BuildingTemplate* a_template, const Ref<SceneObject>& a_point, const Offsets& a_offsets);
  UITokenModel* MakeArtifactModel();
  bool LoadDidi();
  Routine HideDidiCR(float a_secsDelay);
  Routine CelebrateCR();
  Routine InspectionIdleCR(Ref<Animator> a_animator, bool a_isStore);
  Routine BuildingIdleCR(Ref<BuildingClientMeshData> a_mesh);
  // Calls a_set with the animators of the main and the secondary model; they may be null.
  template <class Set>
  void ForAnimators(bool a_isBuilding, Set a_set);

  // Set by the .tree file.
  Ref<CameraPicture> m_square;
  Ref<CameraPicture> m_wide;
  Ref<SceneObject> m_prefabAttachPoint;
  Ref<SceneObject> m_prefabSecondaryAttachPoint;
  std::vector<Ref<SceneObject>> m_combatPrefabAttachPoints;
  std::vector<Ref<SceneObject>> m_questPrefabAttachPoints;
  int32_t m_DidiTID = 0;
  Ref<SceneObject> m_didiAttachPoint;
  Ref<SceneObject> m_artifactAttachPoint;

  Ref<Animator> m_didiAnimator;
  Ref<SceneObject> m_didiObject;
  Ref<UITokenModel> m_artifactModel;
  Ref<Camera> m_camera;
  std::vector<Ref<SceneObject>> m_units;
  std::function<void()> m_persistentView;
  bool m_isTaken = false;  // a view is shown that was not set up by the function passed to SetPersistentView
  bool m_didiLoaded = false;
  RoutineHandle m_delayedHide;
};

}  // namespace qorv
