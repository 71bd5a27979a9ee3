#include "ui/safes/LevelProgress.h"

#include "engine/screen/Label.h"
#include "engine/screen/Picture.h"
#include "engine/view/Color32.h"
#include "engine/view/Material.h"
#include "simulation/economy/progression/LevelInfoManager.h"
#include "simulation/game/Current.h"
#include "simulation/game/GameInstance.h"
#include "simulation/player/CitizenData.h"
#include "simulation/player/DefenseTowerUnitData.h"
#include "simulation/town/TownInstance.h"
#include "simulation/town/buildings/BuildingManager.h"
#include "simulation/units/TowerDataTemplate.h"
#include "simulation/units/UnitTemplate.h"
#include "ui/base/GameSettings.h"
#include "ui/base/QorvUISettings.h"
#include "ui/base/Screens.h"
#include "ui/base/UIUtils.h"
#include "ui/base/icons/SpriteDisplayData.h"
#include "ui/flow/CommonLooks.h"

namespace qorv {

LevelProgress LevelProgress::Of(const CitizenData& a_citizen) {
  const UnitTemplate* unit = a_citizen.Template();
  if (!unit) return {};
  return {a_citizen.RewardTokens(), a_citizen.GetRewardTokensToLevelUp(), unit->Rarity};
}

LevelProgress LevelProgress::Of(const DefenseTowerUnitData& a_tower) {
  const GameInstance* game = Current::Game();
  const Ref<TowerDataTemplate> kind = BuildingManager::Get().FindTowerData(a_tower.TowerDataTemplateID);
  if (!kind || !game || !game->PlayerTown) return {};
  return {a_tower.UpgradeTokens, a_tower.GetRewardTokensToLevelUp(*game->PlayerTown), kind->m_rarity};
}

int32_t LevelProgress::Limit() const {
  if (!IsMaxed()) return toLevel;
  const RarityInfoTemplate* info = LevelInfoManager::Get().GetInfoForRarity(rarity);
  return info ? info->m_overflowAmount : 0;
}

float LevelProgress::ShareOf(float a_tokens) const {
  return IsMaxed() || toLevel == 0 ? 1 : a_tokens / static_cast<float>(toLevel);
}

Color LevelProgress::ColorOf(float a_share) const {
  const QorvUISettings& settings = GameSettings::Screens();
  if (IsMaxed()) return Color(settings.XPBarMaxedColor());
  return Color(a_share < 1 ? settings.XPBarNormalColor() : settings.XPBarFullColor());
}

void LevelProgress::Show(const LevelProgressBar& a_bar) const {
  if (a_bar.fill) {
    a_bar.fill->SetFillAmount(Share());
    a_bar.fill->SetColor(ColorOf(Share()));
  }
  if (a_bar.root) {
    UIUtils::SetActive(a_bar.root, true);
    UIUtils::SetMadlibArgs(a_bar.text, "CUR", tokens, false);
    UIUtils::SetMadlibArgs(a_bar.text, "MAX", Limit(), true);
  }
  UIUtils::SetActive(a_bar.levelUpTag, !IsMaxed() && tokens >= toLevel);
}

void ShowPortrait(const Ref<Picture>& a_image, int32_t a_spriteTID) {
  if (!a_image) return;
  a_image->SetSprite(SpriteDisplayData::GetIcon(a_spriteTID));
  if (Screens::Looks()) a_image->SetMaterial(Screens::Looks()->RecommendedMaterial());
  a_image->SetColor(a_image->GetSprite() ? Color(1, 1, 1, 1) : Color(0, 0, 0, 0));
}

}  // namespace qorv
