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

// What the managers load, in their order.
static const std::vector<int32_t> c_manifests = {
    1254059265, 1988953658, 1979700319, 1032380548, 1940921804, 329486756,  1374936152, 712458237,
    932440522,  704811235,  1455087182, 1378783089, 1613499645, 335663487,  1506576570, 2120447002,
    503621688,  211944681,  1870235373, 260007453,  2127547259, 1440578261, 1314968633, 1243385356,
    629395801,  1564327912, 1576535230, 295952800,  52825748,   1004999307, 1637974102, 1388439940,
    1653693878, 627612089,  430944860,  1805036150, 1775786877, 589040957,  232725451,  1091358736,
    1619708990, 1264425187, 1417500734, 1158757442, 1934280373, 695498302,  1492340183};

template <class... Managers>
static void Make() {
  (New<Managers>(), ...);
}

Routine CreateQorvGameManagers::CreateManagersAsync(Progress a_progressCallback) {
  bool isCaching = true;
  const auto done = [&isCaching] { isCaching = false; };
  AssetCacher::Instance()->CacheAssetsAsync(c_manifests, 1, done, nullptr, a_progressCallback);
  co_await While([&isCaching] { return isCaching; });
  Make<EnvironmentManager, DelayedEffectManager, ExhaustionTemplateManager, TokenGiftingManager, BuildingManager,
       LevelInfoManager, CombatPowerManager, PvPRankManager, CrystalAttributeManager, CrystalInventoryDataManager,
       CrystalLevelDataManager, CrystalSetManager, ExhaustionTemplateManager, TokenGiftingManager, LootManager,
       RewardCycleManager, MissionManager, QorvPushNotificationDataManager, QuestManager, WorldMapManager,
       GuildSafeManager, SafeManager, PvpBandShopManager, SurvivalRewardManager, TownDataManager, UnitManager,
       CombatHintsManager, TowerDeploymentManager, CrystalScoreManager, RewardProgressBarManager, CostTableManager,
       QorvEventManager, CloseFriendsBenefitManager, ExternalMessageManager>();
  if (WallPlacementManager* walls = WallPlacementManager::Instance()) walls->DoNothing();
  Make<PayThroughManager, DMBoosterManager, DustStoreManager, QorvEventBoosterManager, CombatRulesManager,
       LocksmithFullRewardManager, DeepLinkDataManager>();
  New<QorvCurrencyManager>();  // knows a currency for each kind of tower and unit
  s_loaded = true;
}

void CreateQorvGameManagers::CreateManagers() {
  Make<EnvironmentManager, DelayedEffectManager, ExhaustionTemplateManager, TokenGiftingManager, CombatHintsManager>();
  if (WallPlacementManager* walls = WallPlacementManager::Instance()) walls->DoNothing();
  Make<BuildingManager, LevelInfoManager, CombatPowerManager, PvPRankManager, CrystalAttributeManager,
       CrystalInventoryDataManager, CrystalLevelDataManager, CrystalSetManager, ExhaustionTemplateManager,
       TokenGiftingManager, LootManager, RewardCycleManager, MissionManager, QuestManager, WorldMapManager,
       GuildSafeManager, SafeManager, PvpBandShopManager, SurvivalRewardManager, TownDataManager, UnitManager,
       TowerDeploymentManager, CrystalScoreManager, RewardProgressBarManager, CostTableManager, QorvEventManager,
       ExternalMessageManager, CloseFriendsBenefitManager, PayThroughManager, DMBoosterManager, DustStoreManager,
       QorvEventBoosterManager, QorvPushNotificationDataManager, CombatRulesManager, LocksmithFullRewardManager,
       DeepLinkDataManager>();
  New<QorvCurrencyManager>();  // knows a currency for each kind of tower and unit
  s_loaded = true;
}

}  // namespace qorv
