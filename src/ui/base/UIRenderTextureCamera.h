// The one camera that draws models into pictures which screens show: units, buildings and towers, the artifact, and the
// mascot. There is one view at a time; whoever sets one up cleans up when it closes.
//
//   UIRenderTextureCamera::Instance()->SetupUnitView(unit, false, false, false);
//   ...
//   UIRenderTextureCamera::Instance()->CleanUp();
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
  // Of a screen over which others open: a_setUp runs now, or once their views are gone, and again whenever another one
  // has been seen. None: the screen shows nothing any more.
  void Keep(std::function<void()> a_setUp);

  // With what belongs to it: the second unit of a unit or a tower. Whether there is something to show.
  bool SetupUnitView(const UnitTemplate* a_citTemplate, bool a_forceTownPrefab, bool a_useSafeOffset,
                     bool a_useDMOffset);
  bool SetupUnitView(const BuildingTemplate* a_buildingTemplate, bool a_useSafeOffset, bool a_useDMOffset);
  void SetupTeamView(const std::vector<const UnitTemplate*>& a_citTemplate, bool a_isQuest, bool a_useSafeOffset,
                     bool a_useDMOffset);
  void ShowArtifact(bool a_show, bool a_isDMOffer, Enums::RARITY a_rarity, DMBoosterTemplate::BoosterType a_type);

  // The mascot; it can stay in the picture for a while after it was hidden.
  void ShowDidi(bool a_show, float a_secsDelay, bool a_isStore, bool a_isDMOffer);
  bool DidiLoaded() const { return m_didiLoaded; }
  void TriggerDidiCelebrate();

  // Of what is shown.
  void TriggerUnitAnimation(const std::string& a_trigger, bool a_isBuilding);
  void TriggerUnitAnimation(const std::string& a_trigger, bool a_isBuilding, float a_secsDelay);
  Routine TriggerUnitAnimationAfterDelay(std::string a_trigger, bool a_isBuilding, float a_secsDelay);
  void SetBool(const std::string& a_boolName, bool a_bool, bool a_isBuilding);

  bool DestroyGameObjectOnQuit() const override { return false; }
  void OnCreated() override;

 private:
  // Where models stand: as in the reveal of safes, in an offer, or else in an inspection.
  struct Offsets {
    bool isSafe;
    bool isOffer;
  };

  void SwitchOn(bool a_isOn);
  void Clear();
  void ShowKept();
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
  // Of the model, and of the one beside it.
  template <class Set>
  void ForAnimators(bool a_isBuilding, Set a_set);

  // Set in the content.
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
  std::function<void()> m_kept;
  bool m_isTaken = false;  // by a screen that lies over the one whose view is kept
  bool m_didiLoaded = false;
  RoutineHandle m_delayedHide;
};

}  // namespace qorv
