/*
 * Fills the nameplate of a region and keeps it at the position of its node. Initialize has to come
 * first: it stores the node, lets Refresh set the contents from the game state and places the
 * nameplate, which OnLateFrame then repeats. Later, SetLocked switches the look at once, while
 * Unlock lets an animation reveal the contents. SetupRewardIcons and AddMeteor share the list
 * m_displayedRewards and pass it on to DisplayRewardsList, which trims it and fills the icon
 * slots. Without a region, Refresh treats the nameplate as open and shows the rank instead of
 * rewards.
 */
#include "client/world/Map_RegionNameplate.h"

#include <algorithm>

#include "client/camera/QorvSimCamera.h"
#include "engine/animation/Animator.h"
#include "engine/routines/Routine.h"
#include "engine/screen/Effects.h"
#include "engine/screen/Label.h"
#include "engine/screen/Picture.h"
#include "engine/screen/ScreenRect.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "simulation/economy/safes/Locksmith.h"
#include "simulation/economy/safes/SafeManager.h"
#include "simulation/game/Current.h"
#include "simulation/game/GameDataContainer.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/player/PlayerInstance.h"
#include "simulation/world/MapPOIData.h"
#include "simulation/world/MapPOITemplate.h"
#include "simulation/world/POITemplate.h"
#include "simulation/world/PvPData.h"
#include "simulation/world/RegionData.h"
#include "simulation/world/RegionTemplate.h"
#include "simulation/world/WorldMapInstance.h"
#include "ui/base/GameSettings.h"
#include "ui/base/QorvUISettings.h"
#include "ui/base/Screens.h"
#include "ui/base/UIManager.h"
#include "ui/base/UIUtils.h"
#include "ui/base/icons/ImageSwapper.h"
#include "ui/combat/InWorldPlace.h"
#include "ui/hud/WorldRegionTownNameHUDUI.h"
#include "ui/ranks/RankIconPanel.h"

namespace qorv {

// Lists the fields that the .tree file sets and the methods that buttons and animations call. The
// node and the displayed rewards are not listed because they are set at run time.
QORV_DESCRIBE(Map_RegionNameplate) {
  QORV_FIELDS(m_nameText, m_factionIcon, m_pvpRankParent, m_lockImage, m_levelRequirementGO, m_levelRequirementText,
              m_safeImage, m_meteorIconParent, m_meteorGOs, m_meteorImgs, m_meteorLevelTxt, m_animator, m_newPOINotif,
              m_effects, m_canvasGroup);
  QORV_METHODS(OnClicked, OnPVPIsleClicked, ShakeCamera, Animator_ActivatePVPIsleEffects);
}

// For this region, Refresh shows the lock image even if the region is open, and SetLocked always hides it.
static constexpr int32_t c_regionWithOwnLock = 6;

Map_RegionNameplate::Map_RegionNameplate() = default;
Map_RegionNameplate::~Map_RegionNameplate() = default;

void Map_RegionNameplate::OnCreated() {
  UIUtils::SetActive(m_factionIcon, false);
  UIUtils::SetEnabled(m_lockImage, false);
}
void Map_RegionNameplate::OnLateFrame() {
  Place();
}
void Map_RegionNameplate::Place() {
  if (m_node) PlaceOnCanvas(Owner(), m_node->Position());
}

void Map_RegionNameplate::Initialize(SceneObject* a_node, RegionData* a_region) {
  m_node = a_node;
  // Refresh sets the badge only for an open region, so it has to be hidden here for a locked one
  // and for the PvP island.
  UIUtils::SetActive(m_newPOINotif, false);
  Refresh(a_region);
  if (ScreenRect* rect = Owner().Rect()) rect->SetAnchors({0, 0}, {0, 0});
  Place();
}

// --- Contents ---

static Ref<LocalizationText> NameOf(const RegionData* a_region) {
  if (!a_region) return New<LocalizationText>(RegionTemplate::REGION_TABLE, RegionTemplate::STRING_KEY_FORMAT);
  return a_region->Template() ? a_region->Template()->m_regionName : nullptr;
}
static bool IsWithOwnLock(const RegionData* a_region) {
  return a_region && a_region->Template() && a_region->Template()->m_regionID == c_regionWithOwnLock;
}

static void SetOpacity(Visual* a_visual, float a_opacity) {
  if (!a_visual) return;
  Color color = a_visual->GetColor();
  color.a = a_opacity;
  a_visual->SetColor(color);
}
void Map_RegionNameplate::ShowContents(bool a_show) {
  UIUtils::SetActive(m_nameText, a_show);
  UIUtils::SetActive(m_factionIcon, a_show);
  SetOpacity(m_nameText.Get(), 1);  // may be transparent if the animation in ShowUnlockedCR was interrupted
  SetOpacity(m_factionIcon.Get(), 1);
  UIUtils::SetActive(m_meteorIconParent, a_show);
}

void Map_RegionNameplate::Refresh(RegionData* a_region) {
  const bool isOpen = !a_region || a_region->CheckUnlocked(*Current::Game());
  UIUtils::SetText(m_nameText, NameOf(a_region));
  ShowContents(isOpen);

  // The required level replaces the lock only if it is the very next town level. At town level 4,
  // a locked region with unlock level 5 shows the 5, and one with unlock level 7 shows the lock.
  const bool needsLevel =
      m_levelRequirementGO && a_region && a_region->UnlockLevel() == Current::Player()->TownLevel() + 1;
  ShowLevelRequirement(needsLevel, a_region);
  ShowLock(isOpen ? IsWithOwnLock(a_region) : !needsLevel);

  // A locked region needs no reward icons, since ShowContents has hidden their parent.
  if (!isOpen) return;
  if (a_region) {
    SetupRewardIcons(*a_region);
    UIUtils::SetActive(m_newPOINotif, CheckForNewPOIs(a_region));
  } else if (m_pvpRankParent) {
    ShowRank();
  }
}

void Map_RegionNameplate::SetLocked(bool a_locked, RegionData* a_region) {
  ShowContents(!a_locked);
  UIUtils::SetActive(m_newPOINotif, false);
  // Unlike Refresh, this does not compare the level with the town level. A region with template id
  // 1 never shows the requirement here and gets the lock.
  const bool needsLevel =
      m_levelRequirementGO && a_region && a_region->m_templateID >= 2 && a_region->POIReqComplete(*Current::Game());
  ShowLevelRequirement(needsLevel, a_region);
  // Without a region, the lock appears only on a nameplate that has m_levelRequirementGO.
  ShowLock((a_region || m_levelRequirementGO) && a_locked && !needsLevel && !IsWithOwnLock(a_region));
  if (!a_region || a_locked) return;
  SetupRewardIcons(*a_region);
  UIUtils::SetTrigger(m_animator, "Unlock");
}

// a_region may be null only if a_show is false. Both callers ensure this by testing the region as
// part of their condition.
void Map_RegionNameplate::ShowLevelRequirement(bool a_show, const RegionData* a_region) {
  UIUtils::SetActive(m_levelRequirementGO, a_show);
  if (a_show && m_levelRequirementText) m_levelRequirementText->SetText(std::to_string(a_region->UnlockLevel()));
}
void Map_RegionNameplate::ShowLock(bool a_show) {
  if (m_lockImage) m_lockImage->Owner().SetLocalScale({1, 1, 1});  // the animation of an earlier unlock ends with 0
  // OnCreated clears only the enabled state, so both states have to be set to make the lock
  // visible.
  UIUtils::SetEnabled(m_lockImage, a_show);
  UIUtils::SetActive(m_lockImage, a_show);
}

// The caller checks m_pvpRankParent. A panel that is already below it is reused, so that another
// Initialize does not add a second one.
void Map_RegionNameplate::ShowRank() {
  auto* rank = m_pvpRankParent->GetInChildren<RankIconPanel>(true);
  if (!rank) {
    rank = UIManager::Get().OpenUI<RankIconPanel>(GameSettings::Screens().PvpRankIconLargeTID());
    if (rank) rank->Owner().SetParent(m_pvpRankParent.Get(), Keep::Local);
  }
  if (!rank) return;
  rank->Init(*Current::Player()->Data->PvP, Enums::SURVIVALREWARDBAND::NONE);
  rank->ShowVictoryPoints(true);
}

// Leaves the lock to the animation, which shrinks it, and the name, faction and rewards to the
// coroutine.
void Map_RegionNameplate::Unlock(RegionData* a_region) {
  UIUtils::SetActive(m_newPOINotif, false);
  UIUtils::SetTrigger(m_animator, "Unlock");
  Start(ShowUnlockedCR(a_region));
}

// Starts with transparent elements, which the animation fades in.
Routine Map_RegionNameplate::ShowUnlockedCR(Ref<RegionData> a_region) {
  co_await EndOfFrame();
  ShowContents(true);
  // Has to follow ShowContents, which sets both opacities to 1.
  SetOpacity(m_nameText.Get(), 0);
  SetOpacity(m_factionIcon.Get(), 0);
  if (a_region) SetupRewardIcons(*a_region);
}

bool Map_RegionNameplate::CheckForNewPOIs(const RegionData* a_region) {
  return a_region && a_region->GetNewPOIsAvailable(-1);
}
// Changes only the opacity. The object stays active, so it keeps following its node and a running
// coroutine is not canceled.
void Map_RegionNameplate::SetVisible(bool a_visible) {
  if (m_canvasGroup) m_canvasGroup->SetOpacity(a_visible ? 1 : 0);
}

// --- Rewards ---

void Map_RegionNameplate::SetupRewardIcons(const RegionData& a_region) {
  // Starts from an empty list, so a meteor from AddMeteor stays only if its point passes the
  // checks below.
  m_displayedRewards.clear();
  for (const Ref<MapPOIData>& point : a_region.m_pois) {
    MapPOITemplate* type = point->Template();
    if (!type) continue;
    const bool isSeen = point->WorldPeriodicPOIViewed() || point->RegionPeriodicPOIViewed();
    // A periodic point counts only after it was viewed on one of the maps and while its state
    // check succeeds. AddMeteor has no such condition.
    if (type->IsPeriodicPOI() && !(isSeen && type->CheckPeriodicPOIState(*Current::Player()))) continue;
    // A farmable point always offers its best safe. Otherwise, the search starts above the
    // collected rewards: if the highest collected one is 1, it starts at 2. A null result means
    // that the point gets no icon.
    SafeTemplate* safe = type->GetHighestReward(type->m_isFarmable ? 0 : point->HighestRewardCollected() + 1);
    if (safe) m_displayedRewards.push_back({safe, type});
  }
  DisplayRewardsList();
}

void Map_RegionNameplate::AddMeteor(int32_t a_poiID) {
  const MapPOIData* point = Current::Player()->Map->GetPOI(a_poiID);
  MapPOITemplate* type = point ? point->Template() : nullptr;
  // Gives up if no slot is free. This also covers a nameplate without slots, since all_of is true
  // for an empty list.
  if (!type || std::ranges::all_of(m_meteorGOs, [](const auto& slot) { return slot->Active(); })) return;
  SafeTemplate* safe = type->GetHighestReward(0);
  // Compares the points, not the safes, so that a point appears once even if it is already listed
  // with another safe.
  if (!safe || std::ranges::count(m_displayedRewards, type,
                                  [](const POIReward& a_shown) { return a_shown.m_poiTemplate.Get(); }) > 0) {
    return;
  }
  m_displayedRewards.push_back({safe, type});
  DisplayRewardsList();
}

// Returns null if there is no layout for the point.
static const POIInfo* PlaceOf(const MapPOITemplate& a_point) {
  const GameDataContainer* settings = GameDataContainer::Instance();
  const auto* list = settings ? As<POIInfoListTemplate>(settings->POIInfoListTemplate().Get()) : nullptr;
  POITemplate* place = list ? list->GetPOIInfo(a_point.m_poiLocation) : nullptr;
  return place ? place->POIInfo() : nullptr;
}

void Map_RegionNameplate::DisplayRewardsList() {
  // Sorts by ascending template id, so the trimming below keeps the points with the highest ids.
  // Of the ids 4, 9, 12 and 15, it removes 4. The list itself is shortened, and DisplayedRewards
  // returns what is left.
  std::ranges::sort(m_displayedRewards, {},
                    [](const POIReward& a_shown) { return a_shown.m_poiTemplate->m_templateID; });
  if (m_displayedRewards.size() > s_rewardDisplayMax) {
    m_displayedRewards.erase(m_displayedRewards.begin(), m_displayedRewards.end() - s_rewardDisplayMax);
  }
  for (size_t i = 0; i < m_meteorGOs.size(); ++i) {
    const bool isUsed = i < m_displayedRewards.size();
    UIUtils::SetActive(m_meteorGOs[i], isUsed);
    if (!isUsed) continue;
    const POIReward& shown = m_displayedRewards[i];
    // The lists of texts and images may be shorter than the list of slots, so each index is
    // checked.
    if (i < m_meteorLevelTxt.size() && m_meteorLevelTxt[i]) {
      // Only meteor safes show a level. Switching the parent hides the whole plate, which is
      // needed because a slot may have shown a meteor before.
      const POIInfo* place = shown.m_reward->IsMeteorSafe() ? PlaceOf(*shown.m_poiTemplate) : nullptr;
      m_meteorLevelTxt[i]->Owner().Parent()->SetActive(place != nullptr);
      if (place) m_meteorLevelTxt[i]->SetText(std::to_string(place->m_level));
    }
    if (i < m_meteorImgs.size() && m_meteorImgs[i]) m_meteorImgs[i]->SetSprite(shown.m_reward->GetSmallIcon());
  }
}

// --- Buttons and animation events ---

void Map_RegionNameplate::OnClicked() {
  // Calling an empty std::function would throw.
  if (del_OnClicked) del_OnClicked();
}
void Map_RegionNameplate::OnPVPIsleClicked() {
  if (WorldRegionTownNameHUDUI* bar = Screens::TopBar()) bar->PvPButtonClicked();
}
void Map_RegionNameplate::ShakeCamera() {
  if (QorvSimCamera* camera = QorvSimCamera::Instance()) camera->PlayAnim(CamAnim::Shake);
}
// Shows the effects only while the player has a Locksmith that is not full. Without a player or a
// Locksmith, they are switched off.
void Map_RegionNameplate::Animator_ActivatePVPIsleEffects() {
  const PlayerData* player = PlayerData::Current();
  const bool hasRoom = player && player->Info->Locksmith && !player->Info->Locksmith->IsFull();
  for (const Ref<SceneObject>& effect : m_effects) UIUtils::SetActive(effect, hasRoom);
}

}  // namespace qorv
