#include "ui/ranks/RankSettings.h"

#include <algorithm>

#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"

namespace qorv {

QORV_DESCRIBE_STRUCT(RankSettings::RankBankSpriteInfo) {
  type.In<RankSettings>();
  type.Add("m_spriteDisplayDataTID", &Self::m_spriteDisplayDataTID);
  type.Add("m_rewardBand", &Self::m_rewardBand);
  type.Add("m_tier", &Self::m_tier);
  type.Add("m_small", &Self::m_small);
}

QORV_DESCRIBE(RankSettings) {
  type.Add("m_rankBandInfo", &Self::m_rankBandInfo);
  type.Add("m_eloAmountRankMultiplier", &Self::m_eloAmountRankMultiplier);
  type.Add("m_bronzeColor", &Self::m_bronzeColor);
  type.Add("m_silverColor", &Self::m_silverColor);
  type.Add("m_goldColor", &Self::m_goldColor);
  type.Add("m_platinumColor", &Self::m_platinumColor);
  type.Add("m_diamondColor", &Self::m_diamondColor);
  type.Add("m_bronzeRewardName", &Self::m_bronzeRewardName);
  type.Add("m_silverRewardName", &Self::m_silverRewardName);
  type.Add("m_goldRewardName", &Self::m_goldRewardName);
  type.Add("m_platinumRewardName", &Self::m_platinumRewardName);
  type.Add("m_diamondRewardName", &Self::m_diamondRewardName);
  type.Add("m_bronzeTierRewardName", &Self::m_bronzeTierRewardName);
  type.Add("m_silverTierRewardName", &Self::m_silverTierRewardName);
  type.Add("m_goldTierRewardName", &Self::m_goldTierRewardName);
  type.Add("m_platinumTierRewardName", &Self::m_platinumTierRewardName);
  type.Add("m_diamondTierRewardName", &Self::m_diamondTierRewardName);
}

RankSettings::RankSettings() = default;
RankSettings::~RankSettings() = default;

Ref<LocalizationText> RankSettings::BandText(const char* a_key) {
  return New<LocalizationText>("PvPRewardBandName", a_key);
}

RankSettings::Band RankSettings::Clamp(int32_t a_band) {
  return Band(std::clamp(a_band, int32_t(Band::BRONZE), int32_t(Band::DIAMOND)));
}

int32_t RankSettings::GetIconForPVPRank(int32_t a_rank, Band a_rewardBand, bool a_smallIcon) const {
  // Two ranks share a tier. Before the first one the icon is that of silver.
  const int32_t tier = a_rank < 1 ? 0 : (a_rank - 1) / 2;
  const Band band = a_rank == 0 ? Band::SILVER : a_rewardBand;
  for (const Band wanted : {band, Band::NONE}) {
    for (const RankBankSpriteInfo& row : m_rankBandInfo) {
      if (row.m_tier == tier && row.m_rewardBand == wanted && row.m_small == a_smallIcon) {
        return row.m_spriteDisplayDataTID;
      }
    }
  }
  return 0;
}

Color32 RankSettings::GetColorForBand(Band a_band) const {
  switch (a_band) {
    case Band::BRONZE:
      return m_bronzeColor;
    case Band::SILVER:
      return m_silverColor;
    case Band::GOLD:
      return m_goldColor;
    case Band::PLATINUM:
      return m_platinumColor;
    case Band::DIAMOND:
      return m_diamondColor;
    default:
      return {};
  }
}

LocalizationText* RankSettings::GetTextForBand(Band a_band) const {
  switch (a_band) {
    case Band::BRONZE:
      return m_bronzeRewardName.Get();
    case Band::SILVER:
      return m_silverRewardName.Get();
    case Band::GOLD:
      return m_goldRewardName.Get();
    case Band::PLATINUM:
      return m_platinumRewardName.Get();
    case Band::DIAMOND:
      return m_diamondRewardName.Get();
    default:
      return nullptr;
  }
}

LocalizationText* RankSettings::GetTierTextForBand(Band a_band) const {
  switch (a_band) {
    case Band::BRONZE:
      return m_bronzeTierRewardName.Get();
    case Band::SILVER:
      return m_silverTierRewardName.Get();
    case Band::GOLD:
      return m_goldTierRewardName.Get();
    case Band::PLATINUM:
      return m_platinumTierRewardName.Get();
    case Band::DIAMOND:
      return m_diamondTierRewardName.Get();
    default:
      return nullptr;
  }
}

}  // namespace qorv
