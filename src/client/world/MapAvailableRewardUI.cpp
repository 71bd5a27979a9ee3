/*
 * Fills one reward entry with the small icons of up to two safes and the level of the first. Init
 * looks the ids up in SafeManager and may be called again, since a list that is not empty sets
 * both level texts and the visibility of the second icon anew.
 */
#include "client/world/MapAvailableRewardUI.h"

#include "engine/screen/Label.h"
#include "engine/screen/Picture.h"
#include "foundation/types/Describe.h"
#include "simulation/economy/rewards/LootAmounts.h"
#include "simulation/economy/safes/CrateData.h"
#include "simulation/economy/safes/SafeManager.h"
#include "ui/base/UIUtils.h"
#include "ui/base/icons/SpriteDisplayData.h"

namespace qorv {

QORV_DESCRIBE(MapAvailableRewardUI) {
  QORV_FIELDS(m_rewardImage, m_secondRewardImage, m_levelText, m_meteorLevelGO, m_meteorLevelText);
}

MapAvailableRewardUI::MapAvailableRewardUI() = default;
MapAvailableRewardUI::~MapAvailableRewardUI() = default;

static void ShowSafe(const Ref<Picture>& a_image, int32_t a_safeID) {
  if (const SafeTemplate* safe = SafeManager::Find(a_safeID)) {
    SpriteDisplayData::UpdateImage(a_image, safe->GetSmallIcon());
  }
}

void MapAvailableRewardUI::Init(const std::vector<int32_t>& a_rewards, bool a_isMeteor) {
  // An empty list leaves the earlier icons and level in place.
  if (a_rewards.empty()) return;
  ShowSafe(m_rewardImage, a_rewards[0]);
  if (a_rewards.size() > 1) ShowSafe(m_secondRewardImage, a_rewards[1]);
  UIUtils::SetActive(m_secondRewardImage, a_rewards.size() > 1);

  // Only the first safe gives the level. An unknown first id or a safe without amounts empties
  // both texts.
  const Ref<SafeTemplate> kind = SafeManager::Find(a_rewards[0]);
  const Ref<LootAmountsTemplate> amounts = kind ? New<CrateData>(*kind, 1)->AmountsTemplate() : nullptr;
  const std::string level = amounts ? std::to_string(amounts->m_level) : "";
  if (m_levelText) m_levelText->SetText(level);
  if (m_meteorLevelText) m_meteorLevelText->SetText(level);
  UIUtils::SetActive(m_meteorLevelGO, a_isMeteor);
}

}  // namespace qorv
