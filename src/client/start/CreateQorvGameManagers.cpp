#include "client/start/CreateQorvGameManagers.h"

#include "analytics/links/DeepLinkDataManager.h"
#include "analytics/notices/QorvPushNotificationDataManager.h"
#include "assets/AssetCacher.h"
#include "client/buildings/WallPlacementManager.h"
#include "services/friends/CloseFriendsBenefitManager.h"
#include "services/mailbox/ExternalMessageManager.h"
#include "simulation/combat/CombatRulesManager.h"
#include "simulation/combat/powers/CombatPowerManager.h"
#include "simulation/economy/crystals/CrystalAttributeManager.h"
#include "simulation/economy/crystals/CrystalInventory.h"
#include "simulation/economy/crystals/CrystalLevelDataManager.h"
#include "simulation/economy/crystals/CrystalScoreManager.h"
#include "simulation/economy/crystals/CrystalSetManager.h"
#include "simulation/economy/currency/QorvCurrencyManager.h"
#include "simulation/economy/missions/MissionManager.h"
#include "simulation/economy/missions/QuestManager.h"
#include "simulation/economy/progression/LevelInfoManager.h"
#include "simulation/economy/rewards/LootManager.h"
#include "simulation/economy/rewards/RewardCycleManager.h"
#include "simulation/economy/safes/CostTableManager.h"
#include "simulation/economy/safes/DMBoosterManager.h"
#include "simulation/economy/safes/DustStoreManager.h"
#include "simulation/economy/safes/Locksmith.h"
#include "simulation/economy/safes/PayThroughManager.h"
#include "simulation/economy/safes/PvpBandShopManager.h"
#include "simulation/economy/safes/SafeManager.h"
#include "simulation/effects/presentation/DelayedEffectManager.h"
#include "simulation/guild/GuildSafeManager.h"
#include "simulation/guild/TokenGiftingManager.h"
#include "simulation/player/ExhaustionTemplateManager.h"
#include "simulation/town/TownDataManager.h"
#include "simulation/town/buildings/BuildingManager.h"
#include "simulation/town/land/EnvironmentManager.h"
#include "simulation/town/land/TowerDeploymentManager.h"
#include "simulation/units/UnitManager.h"
#include "simulation/world/PvPRankManager.h"
#include "simulation/world/SurvivalRewardManager.h"
#include "simulation/world/WorldMapManager.h"
#include "simulation/world/events/QorvEventBoosterManager.h"
#include "simulation/world/events/QorvEventManager.h"
#include "simulation/world/events/RewardProgressBarTemplate.h"
#include "ui/combat/CombatHintsManager.h"

namespace qorv {

// The manifests of the managers, in the order in which they are preloaded.
static const std::vector<int32_t> c_manifests = {
    UnitManager::UNIT_MANIFEST_TID,
    TownDataManager::TOWN_DATA_MANIFEST_TID,
    SurvivalRewardManager::SURVIVAL_REWARD_MANIFEST_TID,
    PvpBandShopManager::PVP_BAND_SHOP_MANIFEST_TID,
    SafeManager::SAFE_MANIFEST_TID,
    SafeManager::COMBAT_REWARDS_MANIFEST_TID,
    GuildSafeManager::GUILD_SAFE_MANIFEST_TID,
    WorldMapManager::REGION_MANIFEST_TID,
    WorldMapManager::MAP_POI_MANIFEST_TID,
    WorldMapManager::PERIODIC_POI_CONTROLLER_MANIFEST_TID,
    QuestManager::QUEST_MANIFEST_TID,
    QorvPushNotificationDataManager::QORV_PUSH_NOTIF_DATA_MANIFEST_TID,
    MissionManager::MISSION_MANIFEST_TID,
    RewardCycleManager::REWARD_CYCLE_MANIFEST_TID,
    LootManager::LOOT_MANIFEST_TID,
    LootManager::GENERATED_LOOT_MANIFEST_TID,
    LootManager::LOOT_AMOUNTS_MANIFEST_TID,
    LootManager::LOOT_HISTORY_MANIFEST_TID,
    TokenGiftingManager::TOKEN_GIFTING_LIMIT_MANIFEST_TID,
    TokenGiftingManager::TOKEN_GIFTING_REWARD_MANIFEST_TID,
    ExhaustionTemplateManager::EXHAUSTION_TEMPLATE_MANIFEST_TID,
    CrystalSetManager::CRYSTAL_SET_MANIFEST_TID,
    CrystalLevelDataManager::CRYSTAL_LEVEL_DATA_MANIFEST_TID,
    CrystalInventoryDataManager::CRYSTAL_INVENTORY_DATA_MANIFEST_TID,
    CrystalAttributeManager::CRYSTAL_ATTRIBUTE_MANIFEST_TID,
    PvPRankManager::PVP_RANK_MANIFEST_TID,
    CombatPowerManager::COMBAT_POWER_MANIFEST_TID,
    LevelInfoManager::LEVEL_INFO_MANIFEST_TID,
    LevelInfoManager::TOWER_LEVEL_INFO_MANIFEST_TID,
    BuildingManager::BUILDING_MANIFEST_TID,
    BuildingManager::TOWER_MANIFEST_TID,
    BuildingManager::BUILDING_APPEARANCE_MANIFEST_TID,
    DelayedEffectManager::DELAYED_EFFECT_MANIFEST_TID,
    EnvironmentManager::ENVIRONMENT_MANIFEST_TID,
    CombatHintsManager::COMBAT_HINTS_MANIFEST_TID,
    TowerDeploymentManager::TOWER_DEPLOYMENT_MANIFEST_TID,
    CrystalScoreManager::CRYSTAL_SCORE_TABLE_TID,
    CostTableManager::COST_TABLE_MANIFEST_TID,
    QorvEventManager::QORV_EVENT_MANIFEST_TID,
    RewardProgressBarManager::MANIFEST_TID,
    ExternalMessageManager::EXTERNAL_MESSAGE_MANIFEST_TID,
    PayThroughManager::PAY_THROUGH_MANIFEST_TID,
    DustStoreManager::DUST_STORE_MANIFEST_TID,
    QorvEventBoosterManager::EVENT_BOOSTER_MANIFEST_TID,
    CombatRulesManager::COMBAT_RULES_MANIFEST_TID,
    LocksmithFullRewardManager::LOCKSMITH_FULL_REWARD_MANIFEST_TID,
    DeepLinkDataManager::DEEP_LINK_DATA_MANIFEST_TID,
};

template <class... Managers>
static void Make() {
  (New<Managers>(), ...);
}

void CreateQorvGameManagers::CreateManagers() {
  Make<EnvironmentManager, DelayedEffectManager, BuildingManager, LevelInfoManager, CombatPowerManager, PvPRankManager,
       CrystalAttributeManager, CrystalInventoryDataManager, CrystalLevelDataManager, CrystalSetManager,
       ExhaustionTemplateManager, TokenGiftingManager, LootManager, RewardCycleManager, MissionManager,
       QorvPushNotificationDataManager, QuestManager, WorldMapManager, GuildSafeManager, SafeManager,
       PvpBandShopManager, SurvivalRewardManager, TownDataManager, UnitManager, CombatHintsManager,
       TowerDeploymentManager, CrystalScoreManager, RewardProgressBarManager, CostTableManager, QorvEventManager,
       CloseFriendsBenefitManager, ExternalMessageManager, PayThroughManager, DMBoosterManager, DustStoreManager,
       QorvEventBoosterManager, CombatRulesManager, LocksmithFullRewardManager, DeepLinkDataManager>();
  if (WallPlacementManager* walls = WallPlacementManager::Instance()) walls->DoNothing();
  New<QorvCurrencyManager>();  // needs the managers above, because there is a currency for each type of tower and unit
  s_loaded = true;
}

Routine CreateQorvGameManagers::CreateManagersAsync(Progress a_progressCallback) {
  bool isCaching = true;
  const auto done = [&isCaching] { isCaching = false; };
  AssetCacher::Get().CacheAssetsAsync(c_manifests, 1, done, nullptr, a_progressCallback);
  co_await While([&isCaching] { return isCaching; });
  CreateManagers();
}

}  // namespace qorv
