#include "ui/offers/DMPreOfferUI.h"

#include <algorithm>
#include <utility>

#include "assets/AssetCacher.h"
#include "client/input/InputManager.h"
#include "engine/animation/Animator.h"
#include "engine/content/ContentCheck.h"
#include "engine/scene/SceneObject.h"
#include "engine/screen/Button.h"
#include "engine/screen/Picture.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "localisation/LocalizedText.h"
#include "simulation/economy/safes/DMBoosterManager.h"
#include "simulation/game/GameDataContainer.h"
#include "simulation/game/SystemStatus.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerRecords.h"
#include "simulation/town/buildings/BuildingManager.h"
#include "simulation/units/TowerDataTemplate.h"
#include "simulation/units/UnitManager.h"
#include "simulation/units/UnitTemplate.h"
#include "store/offers/DMOfferManager.h"
#include "store/offers/DMOfferSettings.h"
#include "ui/army/TokenSettings.h"
#include "ui/army/TokenView.h"
#include "ui/base/GameSettings.h"
#include "ui/base/Screens.h"
#include "ui/base/UIRenderTextureCamera.h"
#include "ui/base/UIUtils.h"
#include "ui/base/icons/SpriteDisplayData.h"
#include "ui/hud/ResourceHUD.h"
#include "ui/hud/WorldRegionTownNameHUDUI.h"
#include "ui/offers/DMPreOfferTagUI.h"

namespace qorv {

QORV_DESCRIBE(DMPreOfferUI) {
  type.Implements<IQorvUIFocus>();
  QORV_FIELDS(m_animator, m_titleText, m_background, m_tokenGlowImage, m_portraitImage, m_tokensImage, m_tokenView,
              m_unitsToken, m_renderImage, m_titleBG, m_closeButton, m_rarityDescriptions, m_tags, m_fxParent,
              m_revealFXParent, m_burstFXParent);
  QORV_METHODS(CloseUI);
  type.Method("Animator_CanInteract", &Self::Animator_CanInteract).With(New<AwaitedCall>());
}

using BoosterType = DMBoosterTemplate::BoosterType;

Event<> DMPreOfferUI::OnClosed;

DMPreOfferUI::DMPreOfferUI() = default;
DMPreOfferUI::~DMPreOfferUI() = default;

// --- Opening and closing ---

void DMPreOfferUI::Init(DMBoosterTemplate& a_booster, std::function<void()> a_onClosed) {
  m_onClosed = std::move(a_onClosed);
  m_data = &a_booster;
  if (DMOfferManager* offers = DMOfferManager::Instance()) offers->AddViewedPreBoosterGroup(m_data->m_offerId);
  const PlayerData* player = PlayerData::Current();
  if (!player || !player->SystemStatus || !player->SystemStatus->m_dmOffersEnabled) {
    CloseUI(true);
    return;
  }
  m_dmSettings = DMOfferSettings::Current();
  HideHUD();
  UIUtils::SetInteractive(m_closeButton, false);
  UIUtils::SetText(m_titleText, m_data->m_title);
  ShowRarity();
  ShowModel();
  ShowTags();
  ShowEffects();
}

void DMPreOfferUI::Animator_CanInteract() {
  UIUtils::SetInteractive(m_closeButton, true);
}

void DMPreOfferUI::CloseUI(bool /*a_force*/) {
  const Ref<DMPreOfferUI> self = this;
  if (const auto onClosed = std::exchange(m_onClosed, nullptr)) onClosed();
  OnClosed.Raise();
  if (self) Destroy(&Owner());
}

void DMPreOfferUI::OnEnabled() {
  if (InputManager::HasInstance()) InputManager::Instance()->GiveFocus(this);
}
void DMPreOfferUI::OnDisabled() {
  if (InputManager::HasInstance()) InputManager::Instance()->UIClosed(this);
}
void DMPreOfferUI::OnDestroyed() {
  if (UIRenderTextureCamera::HasInstance()) UIRenderTextureCamera::Instance()->CleanUp();
}

void DMPreOfferUI::HideHUD() {
  if (ResourceHUD::HasInstance()) ResourceHUD::Instance()->OverlayAll(false, true, false);
  if (WorldRegionTownNameHUDUI* bar = Screens::TopBar()) bar->OverlayTownNameplate(false, true, false);
}

// --- Content ---

void DMPreOfferUI::ShowRarity() {
  const Enums::RARITY rarity = m_data->m_rarity;
  SpriteDisplayData::UpdateImage(m_background, m_dmSettings->GetMultiBackgroundSprite(rarity));
  SpriteDisplayData::UpdateImage(m_titleBG, m_dmSettings->GetOffPanelBackground(rarity));
  if (m_tokenGlowImage) m_tokenGlowImage->SetColor(GameSettings::Tokens().GetRarityColorTint(rarity));
  const int32_t token = GameSettings::Game().GetArtifactTokenIcon(TokenSize::Large, rarity);
  SpriteDisplayData::UpdateImage(m_tokensImage, token);
  SpriteDisplayData::UpdateImage(m_unitsToken, token);
  const int index = static_cast<int>(m_rarityDescriptions.size()) + static_cast<int>(rarity) - 5;
  for (int i = 0; i < static_cast<int>(m_rarityDescriptions.size()); ++i) {
    if (i == std::max(0, index)) UIUtils::SetActive(m_rarityDescriptions[i], true);
  }
  if (m_tokenView) m_tokenView->Init(rarity);
}

void DMPreOfferUI::ShowModel() {
  UIRenderTextureCamera* stage = UIRenderTextureCamera::Instance();
  const bool isModel = m_data->m_type == BoosterType::Unit || m_data->m_type == BoosterType::Tower;
  int32_t portrait = 0;
  if (m_data->m_type == BoosterType::Unit) {
    if (const Ref<UnitTemplate> unit = UnitManager::Get().FindUnit(m_data->m_prefabID)) {
      portrait = unit->GetInspectionIcon();
      if (stage) stage->SetupUnitView(unit.Get(), true, true, false);
    }
  } else if (m_data->m_type == BoosterType::Tower) {
    if (const Ref<TowerDataTemplate> tower = BuildingManager::Get().FindTowerData(m_data->m_prefabID)) {
      portrait = tower->GetInspectionIcon();
      if (stage) stage->SetupUnitView(tower.Get(), true, false);
    }
  } else if (stage) {
    stage->ShowArtifact(true, true, m_data->m_rarity, m_data->m_type);
  }
  if (isModel) SpriteDisplayData::UpdateImage(m_portraitImage, portrait);
  UIUtils::SetActive(m_portraitImage, isModel);
  UIUtils::SetActive(m_tokensImage, !isModel);
  UIUtils::SetActive(m_renderImage, true);
}

void DMPreOfferUI::ShowTags() {
  const size_t count = std::min(m_tags.size(), m_data->m_bulletPts.size());
  for (size_t i = 0; i < count; ++i) {
    const Ref<LocalizationText>& text = m_data->m_bulletPts[i];
    if (m_tags[i] && text) m_tags[i]->Init(text->Text(), m_data->m_rarity);
  }
}

void DMPreOfferUI::ShowEffects() {
  const auto make = [](int32_t a_tid, const Ref<SceneObject>& a_parent) {
    if (a_parent && a_tid != 0) AssetCacher::Get().InstantiateSceneObject(a_tid, a_parent.Get());
  };
  make(m_dmSettings->GetFXObjects(m_data->m_rarity), m_fxParent);
  make(m_dmSettings->GetRevealFX(m_data->m_rarity), m_revealFXParent);
  make(m_dmSettings->GetBurstFX(m_data->m_rarity), m_burstFXParent);
}

}  // namespace qorv
