#include "ui/crystals/CrystalEfficiency.h"

#include "engine/screen/Picture.h"
#include "simulation/economy/crystals/CrystalInventory.h"
#include "simulation/economy/crystals/CrystalScoreManager.h"
#include "simulation/economy/progression/Experience.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/town/TownData.h"
#include "ui/base/GameSettings.h"
#include "ui/base/UIUtils.h"
#include "ui/crystals/CrystalSettings.h"

namespace qorv {

void ShowCrystalEfficiency(const Ref<SceneObject>& a_bar, const Ref<Picture>& a_fill, const CitizenData* a_unit) {
  const PlayerData* player = PlayerData::Current();
  const bool hasReceivedCrystal =
      player && player->Info && player->Info->CrystalInventory && player->Info->CrystalInventory->HasRevievedCrystal;
  const bool isShown = a_unit && hasReceivedCrystal;
  UIUtils::SetActive(a_bar, isShown);
  if (!isShown || !a_fill) return;
  const float efficiency =
      CrystalScoreManager::Get().CalculateCrystalEfficiency(*a_unit, player->Town->XP->Level()).ToFloat();
  a_fill->SetFillAmount(efficiency);
  a_fill->SetColor(Color(GameSettings::Crystals().GetColorForEfficencyRating(static_cast<int32_t>(efficiency * 4))));
}

}  // namespace qorv
