#include "cinematics/stage/Cinematics.h"

#include "assets/AssetCacher.h"
#include "cinematics/actions/ViewActions.h"
#include "cinematics/stage/QorvCinematicsStage.h"
#include "cinematics/timelines/ActionTimelineBehavior.h"
#include "engine/scene/SceneObject.h"
#include "ui/base/GameSettings.h"
#include "ui/base/QorvUISettings.h"
#include "ui/base/Screens.h"
#include "ui/combat/CinematicHUDUI.h"
#include "ui/flow/FightScreens.h"

namespace qorv {

namespace {

// Forwards calls to a stage, which may be destroyed at any time and often destroys itself.
class PlayedStage final : public CinematicStage {
 public:
  explicit PlayedStage(QorvCinematicsStage* a_stage) : m_stage(a_stage) {}

  void Initialize(int32_t a_cinematicID, const std::vector<CinematicActorEntry>& a_actors) override {
    if (!m_stage) return;
    const auto set = AssetCacher::Get().CacheAsset<ActionTimelineSet>(a_cinematicID);
    m_name = set ? set->Name() : "";
    if (ActionTimelineBehavior* timelines = m_stage->ActionTimelineBehavior())
      timelines->ResetDefaultSet(a_cinematicID);
    m_stage->DestroyOnComplete = true;
    if (!a_actors.empty()) m_stage->SetActorList(a_actors);
    m_stage->Initialize();
  }
  void Play() override {
    if (m_stage) m_stage->Play();
  }
  void PlayOutro() override {
    if (m_stage) m_stage->PlayOutro();
  }
  void SkipCinematic() override {
    if (m_stage) m_stage->SkipCinematic();
  }
  void DestroyStage() override {
    if (m_stage) m_stage->CancelCinematic();
  }
  std::string CinematicName() const override { return m_name; }

 private:
  Ref<QorvCinematicsStage> m_stage;
  std::string m_name;
};

ActionTimeline* FindCinematic(int32_t a_cinematicID) {
  const auto set = AssetCacher::Get().CacheAsset<ActionTimelineSet>(a_cinematicID);
  return set ? set->Find(CinematicsStage::PLAY_CINEMATIC) : nullptr;
}

}  // namespace

bool Cinematics::IsAvailable(int32_t a_assetID) const {
  return a_assetID > 0 && AssetFactory::Get().IsAssetAvailable(a_assetID);
}

Ref<CinematicStage> Cinematics::CreateStage(int32_t a_stageID) {
  auto* stage = AssetFactory::Get().InstantiateComponent<QorvCinematicsStage>(a_stageID);
  return stage ? New<PlayedStage>(stage) : nullptr;
}

std::optional<float> Cinematics::FirstKeyFrame(int32_t a_cinematicID) const {
  const ActionTimeline* cinematic = FindCinematic(a_cinematicID);
  if (!cinematic || !cinematic->HasKeyFrames()) return std::nullopt;
  return cinematic->GetKeyFrames().front()->GetTime();
}
std::optional<float> Cinematics::FirstCameraShot(int32_t a_cinematicID) const {
  const ActionTimeline* cinematic = FindCinematic(a_cinematicID);
  if (!cinematic) return std::nullopt;
  for (const Ref<KeyFrame>& keyFrame : cinematic->GetKeyFrames()) {
    if (keyFrame->FindKeyFrameActionByType<QorvCinematicCameraShotAction>()) return keyFrame->GetTime();
  }
  return std::nullopt;
}

void Cinematics::PreloadHud() {
  if (FightScreens* fight = Screens::Fight()) fight->PreloadCinematicHUD();
  if (IsAvailable(QorvCinematicsStage::CINEMATIC_DIALOG_TID)) {
    AssetCacher::Get().CacheAssetsAsync({QorvCinematicsStage::CINEMATIC_DIALOG_TID});
  }
}
// Ignores assets that do not exist in the content.
bool Cinematics::IsHudLoaded() const {
  const auto isLoaded = [this](int32_t a_tid) {
    return !IsAvailable(a_tid) || AssetCacher::Get().IsAssetCached(a_tid);
  };
  return isLoaded(QorvCinematicsStage::CINEMATIC_DIALOG_TID) &&
         isLoaded(GameSettings::Screens().CombatCinematicHUDTID());
}
void Cinematics::ShowHud() {
  if (!Screens::Fight()) return;
  Screens::Fight()->ShowCinematicHUD();
  if (CinematicHUDUI* hud = Screens::Fight()->CinematicHUD()) hud->ShowBars();
}
void Cinematics::DestroyHud() {
  if (FightScreens* fight = Screens::Fight()) fight->DestroyCinematicHUD();
}

}  // namespace qorv
