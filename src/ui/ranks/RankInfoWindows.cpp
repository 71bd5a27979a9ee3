#include "ui/ranks/RankInfoWindows.h"

#include <algorithm>
#include <cmath>

#include "assets/AssetCacher.h"
#include "client/start/QorvSimClient.h"
#include "engine/scene/SceneObject.h"
#include "engine/screen/Label.h"
#include "engine/screen/Picture.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "localisation/LocalizedText.h"
#include "simulation/economy/safes/CrateData.h"
#include "simulation/economy/safes/SafeManager.h"
#include "simulation/game/GameDataContainer.h"
#include "simulation/guild/GuildConfig.h"
#include "simulation/guild/TokenGiftingManager.h"
#include "simulation/town/TownDataManager.h"
#include "simulation/town/TownDataTemplate.h"
#include "simulation/town/buildings/BuildingManager.h"
#include "simulation/town/buildings/BuildingTemplate.h"
#include "ui/army/TokenSettings.h"
#include "ui/base/GameSettings.h"
#include "ui/base/UIUtils.h"
#include "ui/base/icons/SpriteDisplayData.h"
#include "ui/safes/MeteorLevelEntry.h"
#include "ui/safes/SafeSlot.h"
#include "ui/town/LevelGains.h"

namespace qorv {

QORV_DESCRIBE(RankSafeInfoWindowView) {
  QORV_FIELDS(m_safeViews, m_requestAmountCommon, m_requestAmountRare, m_donateAmountCommon, m_donateAmountRare,
              m_requestsAllowedText);
}
QORV_DESCRIBE(RankTownInfoWindowView) {
  QORV_FIELDS(m_levelText, m_towerSlotText, m_newWallsText, m_newBuildingsText, m_buildingHPText, m_newPOIText,
              m_newTowerPointsText, m_newConstructionPointsText, m_guildAccessObject, m_newTowerZonesObject,
              m_bonusRewardGO, m_bonusRewardIcon);
}
QORV_DESCRIBE(RankMeteorInfoWindowView) {
  QORV_FIELDS(m_meteorNameText, m_meteorImage, m_artifactMinAmountText, m_artifactMaxAmountText, m_meteorLevelParent,
              m_meteorLevelEntryTID);
}

static const GuildConfig& Guilds() {
  return *QorvSimClient::Get().GuildConfig;
}

// --- RankSafeInfoWindowView ---

RankSafeInfoWindowView::RankSafeInfoWindowView() = default;
RankSafeInfoWindowView::~RankSafeInfoWindowView() = default;

void RankSafeInfoWindowView::RefreshView(int32_t a_bandLevel, bool a_loadSafes) {
  constexpr int32_t c_topRank = 10;
  if (a_bandLevel > c_topRank) return;
  const auto hours = static_cast<int32_t>(Guilds().TokenRequestDuration().TotalHours());
  UIUtils::SetMadlibArgs(m_requestsAllowedText, "TIME", Value(hours), true);
  const auto show = [](const Ref<Label>& a_label, int32_t a_limit) {
    if (a_label) a_label->SetText("x" + std::to_string(a_limit));
  };
  using enum Enums::RARITY;
  const TokenGiftingManager& gifts = TokenGiftingManager::Get();
  show(m_requestAmountCommon, gifts.GetRequestLimit(a_bandLevel, COMMON));
  show(m_requestAmountRare, gifts.GetRequestLimit(a_bandLevel, RARE));
  show(m_donateAmountCommon, gifts.GetDonationLimit(a_bandLevel, COMMON));
  show(m_donateAmountRare, gifts.GetDonationLimit(a_bandLevel, RARE));
  std::vector<Ref<SafeData>> safes;
  if (a_loadSafes) safes = SafeManager::Get().GetSafesAtBand(a_bandLevel);
  for (size_t i = 0; i < m_safeViews.size(); ++i) {
    const Ref<SafeSlot>& slot = m_safeViews[i];
    UIUtils::SetActive(slot, i < safes.size());
    if (!slot || i >= safes.size()) continue;
    slot->SetupSlot(safes[i], false);
    slot->SetLevelText(a_bandLevel);
  }
}

// --- RankTownInfoWindowView ---

RankTownInfoWindowView::RankTownInfoWindowView() = default;
RankTownInfoWindowView::~RankTownInfoWindowView() = default;

void RankTownInfoWindowView::SetNumText(int32_t a_num, const Ref<LocalizedText>& a_text) {
  if (!a_text) return;
  a_text->Owner().Parent()->SetActive(a_num > 0);
  if (a_num > 0) UIUtils::SetMadlibArgs(a_text, "NUM", Value(a_num), true);
}

// Returns the increase in the health of buildings over the previous level, in per cent. Unlike
// LevelGains::buildingHealth, it is rounded, and 0 above level 9.
static int32_t GainOfHealth(int32_t a_level) {
  constexpr int32_t c_measured = 1, c_first = 2, c_last = 9;
  const Ref<BuildingTemplate> building = BuildingManager::Get().FindBuilding(c_measured);
  if (!building || a_level < c_first || a_level > c_last) return 0;
  const auto before = static_cast<float>(building->GetHealthForLevel(a_level - 1));
  const auto now = static_cast<float>(building->GetHealthForLevel(a_level));
  return before > 0 ? static_cast<int32_t>(std::nearbyint((now - before) / before * 100)) : 0;
}

void RankTownInfoWindowView::RefreshView(int32_t a_level, int32_t a_newPOIs) {
  if (m_levelText) m_levelText->SetText(std::to_string(a_level));
  const TownDataTemplate* town = TownDataManager::Get().FindTownData(a_level);
  if (!town) return;
  const LevelGains gains = LevelGains::Between(a_level - 1, a_level);
  SetNumText(gains.towerSlots, m_towerSlotText);
  SetNumText(gains.wallPieces, m_newWallsText);
  SetNumText(gains.buildings, m_newBuildingsText);
  SetNumText(GainOfHealth(a_level), m_buildingHPText);
  SetNumText(a_newPOIs, m_newPOIText);
  SetNumText(a_level > 1 ? gains.towerPoints : 0, m_newTowerPointsText);
  SetNumText(a_level > 1 ? gains.constructionPoints : 0, m_newConstructionPointsText);

  UIUtils::SetActive(m_guildAccessObject, Guilds().JoinGuildMinPlayerLevel() == a_level);
  UIUtils::SetActive(m_newTowerZonesObject, gains.towerZones > 0);
  const SafeTemplate* safe =
      town->m_awardedSafeID > 0 ? SafeManager::Get().GetSafeTemplate(town->m_awardedSafeID) : nullptr;
  UIUtils::SetActive(m_bonusRewardGO, safe != nullptr);
  if (safe) SpriteDisplayData::UpdateImage(m_bonusRewardIcon, safe->GetIcon());
}

// --- RankMeteorInfoWindowView ---

RankMeteorInfoWindowView::RankMeteorInfoWindowView() = default;
RankMeteorInfoWindowView::~RankMeteorInfoWindowView() = default;

// Returns the rarities that any level of the meteor can contain, in ascending order.
static std::vector<Enums::RARITY> RaritiesIn(const MeteorRankData::MeteorRarityInfo& a_info) {
  std::vector<Enums::RARITY> rarities;
  for (int32_t i = 0; i <= int32_t(Enums::RARITY::LEGENDARY); ++i) {
    const Enums::RARITY rarity{i};
    const auto brings = [rarity](const auto& a_level) { return a_level.GetRarityChance(rarity) != nullptr; };
    if (std::ranges::any_of(a_info.m_meteorLevels, brings)) rarities.push_back(rarity);
  }
  return rarities;
}

void RankMeteorInfoWindowView::RefreshView(int32_t a_rarity) {
  if (a_rarity < 0 || a_rarity > int32_t(Enums::RARITY::LEGENDARY)) return;
  const Enums::RARITY rarity{a_rarity};
  const LocalizationText* name = GameSettings::Tokens().GetTextForRarity(rarity);
  UIUtils::SetMadlibArgs(m_meteorNameText, "RARITY", Value(name ? name->ToString() : ""), true);
  SpriteDisplayData::UpdateImage(m_meteorImage, GameSettings::Game().GetMeteorRarityIcon(rarity));
  const MeteorRankData* data = MeteorRankData::Instance();
  const MeteorRankData::MeteorRarityInfo* info = data ? data->GetInfoFromRarity(rarity) : nullptr;
  if (!info) return;
  if (m_artifactMinAmountText) m_artifactMinAmountText->SetText(std::to_string(info->m_minAmount));
  if (m_artifactMaxAmountText) m_artifactMaxAmountText->SetText(std::to_string(info->m_maxAmount));
  const std::vector<Enums::RARITY> rarities = RaritiesIn(*info);
  for (const MeteorRankData::MeteorLevelInfo& level : info->m_meteorLevels) {
    const Ref<MeteorLevelEntry> entry(AssetCacher::Get().InstantiateComponent<MeteorLevelEntry>(m_meteorLevelEntryTID));
    if (!entry) continue;
    entry->Init(level, rarities);
    entry->Owner().SetParent(m_meteorLevelParent.Get(), Keep::Local);
    m_meteorLevelEntries.push_back(entry);
  }
}
void RankMeteorInfoWindowView::ClearData() {
  for (const Ref<MeteorLevelEntry>& entry : m_meteorLevelEntries) {
    if (entry) Destroy(&entry->Owner());
  }
  m_meteorLevelEntries.clear();
}

}  // namespace qorv
