#include "ui/ranks/RankSettings.h"

#include <algorithm>

#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"

namespace qorv {

QORV_DESCRIBE_STRUCT(RankSettings::RankBankSpriteInfo) {
  type.In<RankSettings>();
  QORV_FIELDS(m_spriteDisplayDataTID, m_rewardBand, m_tier, m_small);
}

QORV_DESCRIBE(RankSettings) {
  QORV_FIELDS(m_rankBandInfo, m_eloAmountRankMultiplier, m_bronzeColor, m_silverColor, m_goldColor, m_platinumColor,
              m_diamondColor, m_bronzeRewardName, m_silverRewardName, m_goldRewardName, m_platinumRewardName,
              m_diamondRewardName, m_bronzeTierRewardName, m_silverTierRewardName, m_goldTierRewardName,
              m_platinumTierRewardName, m_diamondTierRewardName);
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
  // Two ranks share a tier. Rank 0 uses the silver icon.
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
