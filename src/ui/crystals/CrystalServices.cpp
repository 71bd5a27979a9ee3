#include "ui/crystals/CrystalServices.h"

#include "engine/screen/Picture.h"
#include "localisation/LocSettings.h"
#include "localisation/LocalizationText.h"
#include "net/ServerActionManager.h"
#include "net/server_actions/CrystalActions.h"
#include "simulation/economy/crystals/CrystalAttributeData.h"
#include "simulation/economy/crystals/CrystalInstance.h"
#include "simulation/economy/crystals/CrystalInventory.h"
#include "simulation/economy/crystals/CrystalScoreManager.h"
#include "simulation/economy/progression/Experience.h"
#include "simulation/player/CitizenData.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/town/TownData.h"
#include "ui/base/GameSettings.h"
#include "ui/base/QorvUISettings.h"
#include "ui/base/Screens.h"
#include "ui/base/UIUtils.h"
#include "ui/base/boxes/HUDFloatyTxt.h"
#include "ui/crystals/CrystalSettings.h"
#include "ui/hud/ResourceSettings.h"
#include "ui/hud/WorldRegionTownNameHUDUI.h"

namespace qorv {

CrystalInventory* CrystalServices::Inventory() {
  const PlayerData* player = PlayerData::Current();
  return player && player->Info ? player->Info->CrystalInventory.Get() : nullptr;
}
bool CrystalServices::HasReceivedCrystal() {
  const CrystalInventory* inventory = Inventory();
  return inventory && inventory->HasRevievedCrystal;
}

float CrystalServices::GetEfficiency(const CitizenData& a_citizen) {
  const PlayerData* player = PlayerData::Current();
  if (!player || !player->Town) return 0;
  return CrystalScoreManager::Get().CalculateCrystalEfficiency(a_citizen, player->Town->XP->Level()).ToFloat();
}

void CrystalServices::ShowEfficiency(const Ref<Picture>& a_fill, float a_efficiency) {
  if (!a_fill) return;
  a_fill->SetFillAmount(a_efficiency);
  a_fill->SetColor(Color(GameSettings::Crystals().GetColorForEfficencyRating(GetRating(a_efficiency))));
}
void CrystalServices::ShowEfficiencyBar(const Ref<SceneObject>& a_bar, const Ref<Picture>& a_fill,
                                        const CitizenData* a_unit) {
  const bool isShown = a_unit && HasReceivedCrystal();
  UIUtils::SetActive(a_bar, isShown);
  if (isShown) ShowEfficiency(a_fill, GetEfficiency(*a_unit));
}

void CrystalServices::ShowSprite(const Ref<Picture>& a_picture, const Ref<Sprite>& a_sprite) {
  if (!a_picture) return;
  a_picture->SetSprite(a_sprite);
  UIUtils::SetActive(a_picture, a_sprite != nullptr);
}
void CrystalServices::ShowLevel(const Ref<Visual>& a_text, const CrystalInstance& a_crystal,
                                const Ref<LocalizationText>& a_maxText) {
  if (a_crystal.GetCanUpgrade()) {
    LocSettings::Current().SetAsNumberText(a_text, a_crystal.Level, false);
  } else {
    UIUtils::SetText(a_text, a_maxText);
  }
}
void CrystalServices::Tint(const Ref<Visual>& a_visual, Color a_color) {
  if (a_visual) a_visual->SetColor(a_color);
}

void CrystalServices::MarkAsViewed(CrystalInstance& a_crystal, const CrystalInventory* a_inventory) {
  if (!a_crystal.AttributeData || !a_crystal.IsNew()) return;
  const CitizenData* owner = a_crystal.Owner();
  if (a_inventory && !owner) {
    const auto action = New<MarkInventoryCrystalAsViewedAction>();
    action->m_crystalInventoryIndex = a_inventory->GetIndexOfCrystal(&a_crystal);
    ServerActionManager::SendAction(action);
  } else if (owner) {
    ServerActionManager::SendAction(
        New<MarkSlotCrystalAsViewedAction>(owner->TemplateID(), a_crystal.AttributeData->SlotIndex()));
  }
  a_crystal.SetIsNew(false);
}
void CrystalServices::ShowInventoryFullMessage() {
  HUDFloatyTxt::EmitCenteredFloatyText(GameSettings::Screens().CrystalInventoryFullText(), 2,
                                       HUDFloatyTxt::MsgType::GENERIC_LIMITER);
}
void CrystalServices::UpdateSafeIndicators() {
  if (WorldRegionTownNameHUDUI* topBar = Screens::TopBar()) topBar->UpdateSAFEIndicators(false, true);
}
int32_t CrystalServices::ResourceIcon(Enums::RTYPE a_type, bool a_small) {
  return GameSettings::Resources().GetResourceIcon(a_type, a_small);
}

}  // namespace qorv
