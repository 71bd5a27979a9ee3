#include "ui/safes/CrystalRewardEntry.h"

#include "assets/AssetCacher.h"
#include "client/world/InWorld_POIName.h"
#include "engine/animation/Animator.h"
#include "engine/screen/Effects.h"
#include "engine/screen/Input.h"
#include "engine/screen/Label.h"
#include "engine/screen/Picture.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/economy/crystals/CrystalAttributeData.h"
#include "simulation/economy/crystals/CrystalInstance.h"
#include "simulation/economy/crystals/CrystalInventory.h"
#include "simulation/economy/crystals/CrystalPropertyModifier.h"
#include "simulation/game/Current.h"
#include "simulation/game/GameDataContainer.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/ports/CombatHudPort.h"
#include "ui/army/RarityViews.h"
#include "ui/army/TokenSettings.h"
#include "ui/base/GameSettings.h"
#include "ui/base/Screens.h"
#include "ui/base/UIUtils.h"
#include "ui/base/boxes/HUDFloatyTxt.h"
#include "ui/base/icons/SpriteDisplayData.h"
#include "ui/crystals/CrystalInspectionStatEntry.h"
#include "ui/crystals/CrystalSettings.h"
#include "ui/hud/WorldRegionTownNameHUDUI.h"

namespace qorv {

QORV_DESCRIBE_ENUM(CrystalRewardEntry::DisplayState) {
  type.In<CrystalRewardEntry>();
  QORV_MEMBERS(CrystalRewardEntry::DisplayState, HIDDEN, REVEALED, REVEALED_IDLE);
}

QORV_DESCRIBE(CrystalRewardEntry) {
  QORV_FIELDS(m_titleText, m_crystalImage, m_setImage, m_rarityBG, m_RarityTintItems, m_rarityCollection, m_factionIcon,
              m_unitFactionIcon, m_primaryEffectIcon, m_crystalStatEntry, m_crystalStatParent, m_displayStateAnimator,
              m_revealFX, m_revealFxParent, m_isEquippable);
  QORV_METHODS(OnTap, OnShowDetails, EmitFactionTooltip);
}

CrystalRewardEntry::CrystalRewardEntry() = default;
CrystalRewardEntry::~CrystalRewardEntry() = default;

qorv::CrystalInstance* CrystalRewardEntry::CrystalInstance() const {
  return m_crystalInstance.Get();
}

void CrystalRewardEntry::UpdateView(CrystalAttributeData* a_data, bool /*a_animateUpdate*/) {
  const PlayerData* player = PlayerData::Current();
  const CrystalInventory* inventory = player && player->Info ? player->Info->CrystalInventory.Get() : nullptr;
  if (inventory && a_data) UpdateView(inventory->GetNewCrystalWithAttributeData(a_data), a_data->Slot);
}

void CrystalRewardEntry::UpdateView(Ref<qorv::CrystalInstance> a_instance, int32_t /*a_emptySlotNum*/) {
  m_crystalInstance = std::move(a_instance);
  const Ref<CrystalPropertyModifier> primary =
      m_crystalInstance ? m_crystalInstance->GetPrimaryPropertyModifier() : nullptr;
  if (!primary) return;
  const CrystalAttributeData& attributes = *m_crystalInstance->AttributeData;
  const CrystalSettings& looks = GameSettings::Crystals();
  UIUtils::SetText(m_titleText, qorv::CrystalInstance::GetCrystalDisplayName(attributes));
  if (m_crystalImage) m_crystalImage->SetSprite(looks.GetIconForCrystal(attributes.Slot, attributes.Faction));
  if (m_setImage) {
    m_setImage->SetSprite(looks.GetIconForCrystalSet(attributes.SetIndex, false));
    UIUtils::SetActive(m_setImage, m_setImage->GetSprite() != nullptr);
  }
  SpriteDisplayData::UpdateImage(m_rarityBG, GameSettings::Game().GetRarityBackground(attributes.Rarity));
  TintRarityGraphics(attributes.Rarity);
  if (m_rarityCollection) m_rarityCollection->SetRarity(attributes.Rarity);
  if (const auto index = static_cast<size_t>(attributes.Rarity); index < m_revealFX.size()) {
    AssetCacher::Get().InstantiateSceneObject(m_revealFX[index], m_revealFxParent.Get());
  }
  SpriteDisplayData::UpdateImage(m_factionIcon, GameSettings::Tokens().GetIconForFaction(attributes.Faction, true));
  UIUtils::SetActive(m_factionIcon, attributes.Faction != Enums::FACTION::GENERIC);
  SpriteDisplayData::UpdateImage(m_primaryEffectIcon,
                                 looks.GetIconForCrystalModifier(primary->ModifierType(), primary->Category()));
  m_primaryStatEntry = CrystalInspectionStatEntry::CreatePrimaryEntry(m_crystalStatEntry, m_crystalStatParent.Get(),
                                                                      m_crystalInstance.Get(), nullptr, false);
}

void CrystalRewardEntry::TintRarityGraphics(Enums::RARITY a_rarity) {
  const Color tint = GameSettings::Tokens().GetRarityColorTint(a_rarity);
  for (const Ref<Visual>& item : m_RarityTintItems) {
    if (item) item->SetColor(tint);
  }
  if (m_titleText) m_titleText->SetColor(tint);
}

void CrystalRewardEntry::SetUnitFaction(Ref<Sprite> a_sprite) {
  if (m_unitFactionIcon) m_unitFactionIcon->SetSprite(std::move(a_sprite));
}

void CrystalRewardEntry::EmitFactionTooltip() {
  if (!m_crystalInstance || !m_factionIcon) return;
  const Enums::FACTION faction = m_crystalInstance->AttributeData->Faction;
  HUDFloatyTxt::EmitFloatyTextFromObject(Ref(GameSettings::Tokens().GetTextForFaction(faction)),
                                         &m_factionIcon->Owner(), {}, 2, HUDFloatyTxt::MsgType::GENERIC_LIMITER);
}

// --- Taps ---

void CrystalRewardEntry::OnTap() {
  if (m_displayState == DisplayState::HIDDEN) {
    UIUtils::SetTrigger(m_displayStateAnimator, "reveal");
    m_touchReleaseDetected = false;
    m_allowClearDetails = true;
    m_displayState = DisplayState::REVEALED;
    Start(IgnoreTapsCR());
    del_ArtifactRevealed.Raise();
    return;
  }
  m_displayState = DisplayState::REVEALED_IDLE;
  del_ShowArtifactDetails.Raise(this);
}

// The second of two quick taps must not open the details, where "Sell" covers the button that closes the screen.
Routine CrystalRewardEntry::IgnoreTapsCR() {
  constexpr float c_untilRead = 0.6f;  // seconds
  FadeGroup* touch = Get<FadeGroup>();
  if (!touch) co_return;
  touch->SetBlocksHits(false);
  co_await Seconds(c_untilRead);
  touch->SetBlocksHits(true);
}

void CrystalRewardEntry::OnShowDetails() {
  del_CrystalViewClicked.Raise(this);
}

void CrystalRewardEntry::OnFrame() {
  if (!m_allowClearDetails) return;
  const bool isTouched = Input::Down() || !Input::Fingers().empty();
  if (!m_touchReleaseDetected) {
    m_touchReleaseDetected = !isTouched;
  } else if (isTouched) {
    m_allowClearDetails = false;
    UIUtils::SetTrigger(m_displayStateAnimator, "revealEnd");
  }
}

// --- Destruction ---

// Adds the crystal to the rewards that fly from the point of interest to the HUD when the map is shown again. Only used
// for supply runs and events.
static void CountForMap(Enums::RARITY a_rarity) {
  using Place = Location::LOCATIONTYPE;
  const CombatManager* combat = Current::Combat();
  const Place place = combat ? combat->LastCombatLocationType() : Place::NONE;
  if (place != Place::SUPPLYRUN && place != Place::EVENT) return;
  InWorld_POIName::m_idOfPoiWResourcesToGain = combat->LastCombatLocationPOITemplateID();
  using enum Enums::RARITY;
  if (a_rarity <= COMMON) ++InWorld_POIName::m_amountOfPoiBasicTokens;
  if (a_rarity == RARE) ++InWorld_POIName::m_amountOfPoiRareTokens;
  if (a_rarity == EPIC) ++InWorld_POIName::m_amountOfPoiEpicTokens;
  if (a_rarity == LEGENDARY) ++InWorld_POIName::m_amountOfPoiLegendaryTokens;
}

void CrystalRewardEntry::OnDestroyed() {
  if (m_primaryStatEntry) Destroy(&m_primaryStatEntry->Owner());
  if (!m_crystalInstance || !m_crystalInstance->AttributeData) return;
  const Enums::RARITY rarity = m_crystalInstance->AttributeData->Rarity;
  if (CombatHudPort::Get().IsSummaryActive()) {
    CountForMap(rarity);
  } else if (WorldRegionTownNameHUDUI* bar = Screens::TopBar()) {
    bar->GenerateResourceShower(Owner().Position(), Enums::RTYPE::NONE, 1, -1, nullptr, nullptr, false, rarity);
  }
}

}  // namespace qorv
