// The reward that SafeOpenUI currently shows: its panel, its 3D model, and the badges of a booster. The player's
// balances already include the rewards of all safes, so the rewards that are not revealed yet are subtracted from the
// numbers shown.
#pragma once

#include <cstdint>
#include <vector>

#include "engine/scene/SceneObject.h"
#include "foundation/types/Enums.h"

namespace qorv {

class LootTableReward;
class ResourceShowerSettings;
class SafeOpenDMBadge;
class SafeOpenRewardsPanel;
class TexturePicture;

class RevealedReward {
 public:
  RevealedReward();
  ~RevealedReward();

  // Throws if the reward cannot be shown. a_covered: all rewards that are revealed later.
  void Show(LootTableReward& a_reward, const std::vector<Ref<LootTableReward>>& a_covered,
            SafeOpenRewardsPanel& a_panel);
  // Shows the model of a booster or of a new unit or tower, and hides a_picture if there is no model. Ignores other
  // rewards.
  void ShowModel(const Ref<TexturePicture>& a_picture) const;
  bool IsBooster() const { return m_isBooster; }  // false for boosters that the content does not define
  bool IsNewUnit() const { return m_isNewUnit; }

  // Starts the animations that count the amount and send it to its resource bar.
  void Count(ResourceShowerSettings* a_showers);

  // Adds the badge for one of the booster's bullet points. a_badges: template ids by bullet point.
  void AddBadge(size_t a_index, const std::vector<int32_t>& a_badges, SceneObject* a_place);
  void RemoveBadges();

 private:
  Ref<SafeOpenRewardsPanel> m_panel;
  bool m_isBooster = false;
  bool m_isNewUnit = false;
  // The balance of the reward's resource after the reward. For tokens: the gold without what surplus tokens add.
  int32_t m_balance = 0;
  std::vector<Ref<SafeOpenDMBadge>> m_badges;
};

}  // namespace qorv
