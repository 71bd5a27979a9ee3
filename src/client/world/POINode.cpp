#include "client/world/POINode.h"

#include <algorithm>

#include "assets/AssetCacher.h"
#include "client/combat/TintCurveBehaviour.h"
#include "client/input/InputManager.h"
#include "client/ports/TownScreensPort.h"
#include "client/sound/SoundGroup.h"
#include "client/world/InWorld_POIName.h"
#include "client/world/MapMarker.h"
#include "client/world/RegionInstance.h"
#include "client/world/WorldMapClientManager.h"
#include "engine/scene/SceneObject.h"
#include "foundation/logging/Log.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "localisation/MadlibBlock.h"
#include "simulation/economy/crystals/CrystalInventory.h"
#include "simulation/economy/safes/SafeManager.h"
#include "simulation/game/Current.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/player/PlayerInstance.h"
#include "simulation/town/TownData.h"
#include "simulation/world/MapPOIData.h"
#include "simulation/world/MapPOITemplate.h"
#include "simulation/world/POIData.h"
#include "simulation/world/POITemplate.h"
#include "simulation/world/RegionData.h"
#include "simulation/world/WorldMapInstance.h"
#include "simulation/world/WorldMapManager.h"
#include "ui/base/GameSettings.h"
#include "ui/base/MainUICanvas.h"
#include "ui/base/QorvUISettings.h"
#include "ui/base/UIUtils.h"
#include "ui/base/boxes/HUDFloatyTxt.h"
#include "ui/base/boxes/QorvPlatformMessageBox.h"

namespace qorv {

QORV_DESCRIBE(POINode) {
  QORV_FIELDS(m_nodeID, m_radSignNode, m_siteNode, m_touchDownSound, m_tappedSound);
}

LogSubSystem& POINode::SubSys = LogSubSystem::Create("POINode", LogLevel::All);

POINode::POINode()
    : m_townLevelTooLow(New<LocalizationText>("MapPOI", "RequiresTownLevel")),
      m_inaccessibleText(New<LocalizationText>("MapPOI", "LocationInaccessible")) {}
POINode::~POINode() = default;

MapPOIData* POINode::POIData() const {
  return m_data.Get();
}
MapMarker* POINode::Marker() const {
  return m_marker.Get();
}
InWorld_POIName* POINode::POIName() const {
  return m_poiNameScript.Get();
}
void POINode::SetRewardToDisplay(Ref<SafeTemplate> a_safe) {
  m_rewardToDisplay = std::move(a_safe);
}

static constexpr int32_t c_meteors = WorldMapManager::METEOR_POI_CONTROLLER_ID;

static const WorldMapInstance& PlayersMap() {
  return *Current::Player()->Map;
}
static bool IsActiveMeteor(const MapPOIData& a_point) {
  return Current::Player()->IsActivePeriodicPOI(*a_point.Template());
}
static bool CanBeEntered(const MapPOIData& a_point) {
  return a_point.MeetsUnlockRequirements() && a_point.MeetsPOINodeSelectRequirements();
}
static int32_t StarsOf(const MapPOIData& a_point) {
  return std::max(0, a_point.HighestRewardCollected());
}

// --- Point and marker ---

void POINode::SetupNode(Ref<MapPOIData> a_poi) {
  if (!a_poi) {
    SetRadSign(false);
    return;
  }
  if (m_data) {
    if (m_data->TemplateID() != a_poi->TemplateID()) {
      DestroyMarker();
      ClearPOIName();
    }
    m_data->OnStateChanged.Remove(this, &POINode::ChangeNodeState);
  }
  m_data = std::move(a_poi);
  const MapPOITemplate& type = *m_data->Template();
  const bool isMeteorHere = PlayersMap().HasUnlockedPeriodicPOIAtNode(type.m_regionID, type.m_poiNode, c_meteors);
  if ((type.m_isMainline && (type.IsPeriodicPOI() || m_data->MeetsUnlockRequirements() || !isMeteorHere)) ||
      CanBeEntered(*m_data)) {
    SetMarker();
  } else {
    SetRadSign(false);
    DestroyMarker();
  }
  ChangeNodeState();
  Owner().SetActive(true);
  m_data->OnStateChanged.Add(this, &POINode::ChangeNodeState);
}

void POINode::SetMarker() {
  if (!m_marker) InstantiateMarker();
  if (IsActiveMeteor(*m_data)) {
    DisplayPlayerStars(-1);
    SetRadSign(true);
  } else if (CanBeEntered(*m_data) && (!m_rewardToDisplay || m_data->HighestRewardCollected() >= 1)) {
    DisplayPlayerStars(StarsOf(*m_data));
    SetRadSign(false);
  }
  UpdateMarker();
}

void POINode::InstantiateMarker() {
  DestroyMarker();
  m_marker = AssetCacher::Get().InstantiateComponent<MapMarker>(m_data->Template()->m_markerPrefabTID, &Owner());
  UIUtils::SetActive(m_siteNode, !m_marker);
}
void POINode::DestroyMarker() {
  if (m_marker) Destroy(&m_marker->Owner());
  m_marker = nullptr;
  UIUtils::SetActive(m_siteNode, true);
}
void POINode::UpdateMarker() {
  if (m_marker) m_marker->ChangeState(m_data, !m_data->RegionPeriodicPOIViewed());
}
void POINode::SetRadSign(bool a_show) {
  UIUtils::SetActive(m_radSignNode, a_show);
}

void POINode::ChangeNodeState() {
  const MapPOITemplate& type = *m_data->Template();
  if (type.m_isMainline) {
    if (m_data->IsUnlocked() || type.IsPeriodicPOI()) {
      if (!m_marker) InstantiateMarker();
      type.IsPeriodicPOI() ? ShowMeteor() : ShowOpenPoint();
    } else {
      ShowLockedPoint();
    }
  } else if (CanBeEntered(*m_data)) {
    if (!m_marker) InstantiateMarker();
    if (IsActiveMeteor(*m_data)) {
      ShowMeteor();
    } else {
      DisplayPlayerStars(StarsOf(*m_data));
      RemovePOIReward();
      SetRadSign(false);
    }
    RemovePOILock();
  } else {
    ShowClosedSide();
  }
  UpdateMarker();
}

void POINode::ShowMeteor() {
  ClearPOIName();
  if (m_data->RegionPeriodicPOIViewed()) ShowPOIReward();
  SetRadSign(true);
}
void POINode::ShowOpenPoint() {
  if (m_rewardToDisplay && !m_data->RewardsExhausted()) {
    ShowSafeReward();
    DisplayPlayerStars(StarsOf(*m_data));
  } else {
    DisplayPlayerStars(StarsOf(*m_data));
    RemovePOIReward();
    RemoveSafeReward();
  }
  SetRadSign(false);
}
void POINode::ShowLockedPoint() {
  ClearPOIName();
  SetRadSign(false);
  if (!m_rewardToDisplay) return;
  DisplayPlayerStars(-1);
  ShowSafeReward();
}
void POINode::ShowClosedSide() {
  if (m_marker) {
    DestroyMarker();
    DisplayPlayerStars(-1);
    RemovePOIReward();  // of a meteor that is no longer active
  }
  const MapPOITemplate& type = *m_data->Template();
  if (!PlayersMap().HasUnlockedPeriodicPOIAtNode(type.m_regionID, type.m_poiNode, c_meteors) &&
      !PlayersMap().HasUnlockedNormalPOIAtNode(type.m_regionID, type.m_poiNode)) {
    ShowPOILock();
  }
  SetRadSign(false);
}

// --- Labels on the canvas, behind all screens ---

template <class T>
static T* MakeLabel(int32_t a_tid, SceneObject& a_node) {
  MainUICanvas* canvas = MainUICanvas::Instance();
  T* label = canvas && a_tid != 0 ? canvas->LoadAndInstantiateTIDNotOffset<T>(a_tid) : nullptr;
  if (!label) return nullptr;
  label->Owner().MoveFirst();
  label->m_targetTransform.emplace(&a_node);
  return label;
}

void POINode::CreatePOINameObject() {
  const WorldMapClientManager* map = WorldMapClientManager::Instance();
  if (m_poiNameScript || !map) return;
  m_poiNameScript = MakeLabel<InWorld_POIName>(map->POINameTID(), Owner());
  if (m_poiNameScript) m_poiNameScript->Init(this);
}
void POINode::DestroyPOIName() {
  if (m_poiNameScript) Destroy(&m_poiNameScript->Owner());
  m_poiNameScript = nullptr;
}
// Hides the label and removes its contents, but keeps the object for the next point.
void POINode::ClearPOIName() {
  if (!m_poiNameScript) return;
  m_poiNameScript->Clear();
  m_poiNameScript->Owner().SetActive(false);
  m_isNameClear = true;
}
void POINode::ShowLevelRequirement(bool a_show) {
  m_isLevelTooLow = a_show;
  UIUtils::SetActive(m_levelRequirementView, a_show && Owner().Shown());
}

// Changes the label and shows it, unless the node is hidden.
template <class Show>
void POINode::OnNamePlate(const Show& a_show) {
  CreatePOINameObject();
  if (!m_poiNameScript) return;
  if (std::exchange(m_isNameClear, false)) {
    m_poiNameScript->Owner().SetActive(true);
    m_wasShowingPOIName = true;
  }
  a_show(*m_poiNameScript);
  if (!Owner().Shown()) m_poiNameScript->Owner().SetActive(false);
}

static std::string NameOf(const MapPOIData& a_point) {
  POITemplate* layout = WorldMapPOI::SearchForFileByName(a_point.Template()->m_poiLocation, 0);
  const Ref<LocalizationText> name = layout ? layout->POIInfo()->m_name : nullptr;
  return name ? name->Text() : "";
}

void POINode::DisplayPlayerStars(int32_t a_stars) {
  DisplayPOIName(std::clamp(a_stars, -1, 3), NameOf(*m_data), m_data->TemplateID());
}
void POINode::DisplayPOIName(int32_t a_stars, const std::string& a_name, int32_t a_poiID) {
  ShowLevelRequirement(false);
  OnNamePlate([&](InWorld_POIName& a_plate) {
    a_plate.SetDisplay(m_data->IsUnlocked() ? a_name : "", a_stars, a_poiID, m_data->Template()->m_regionID,
                       m_data->RequiredTownLevelForUnlock());
  });
}
void POINode::ShowPOIReward() {
  const POITemplate* layout = SearchForFileByName(m_data->Template()->m_poiLocation, 0);
  if (!layout) return;
  const bool isOpen = m_data->IsUnlocked();
  OnNamePlate([&](InWorld_POIName& a_plate) {
    a_plate.SetMeteorReward(m_data->POIUnitLevel(), static_cast<int32_t>(m_data->GetHighestRewardRarity()),
                            isOpen ? NameOf(*m_data) : "", m_data->TemplateID(), isOpen ? StarsOf(*m_data) : -1,
                            m_data->Template()->m_regionID);
  });
}
void POINode::RemovePOIReward() {
  if (m_poiNameScript) m_poiNameScript->SetMeteorReward(-1, 0, "", -1, -1, -1);
}
void POINode::ShowSafeReward() {
  OnNamePlate([&](InWorld_POIName& a_plate) {
    if (m_rewardToDisplay) a_plate.SetSafe(m_rewardToDisplay);
  });
}
void POINode::RemoveSafeReward() {
  if (m_poiNameScript) m_poiNameScript->SetSafe(nullptr);
}
void POINode::ShowPOILock() {
  OnNamePlate([](InWorld_POIName& a_plate) { a_plate.ShowLock(true); });
}
void POINode::RemovePOILock() {
  if (m_poiNameScript) m_poiNameScript->ShowLock(false);
}

void POINode::DisplayLevelRequirement(int32_t a_level) {
  const bool isTooLow = Current::Player()->TownLevel() < a_level;
  if (isTooLow == m_isLevelTooLow) return;
  const WorldMapClientManager* map = WorldMapClientManager::Instance();
  if (!m_levelRequirementView && map) {
    m_levelRequirementView = MakeLabel<InWorld_POILevelRequirement>(map->POILevelRequirementTID(), Owner());
  }
  if (m_levelRequirementView) m_levelRequirementView->SetLevel(a_level);
  ShowLevelRequirement(isTooLow);
  if (!isTooLow) {
    UIUtils::SetActive(m_poiNameScript, true);
  } else if (!m_rewardToDisplay || !m_data->Template()->m_isMainline) {  // the label only shows a lock
    UIUtils::SetActive(m_poiNameScript, false);
  }
}

void POINode::OnEnabled() {
  UIUtils::SetActive(m_levelRequirementView, m_isLevelTooLow);
  UIUtils::SetActive(m_poiNameScript, m_wasShowingPOIName);
}
void POINode::OnDisabled() {
  UIUtils::SetActive(m_levelRequirementView, false);
  if (!m_poiNameScript) return;
  m_wasShowingPOIName = m_poiNameScript->Owner().Active();
  m_poiNameScript->Owner().SetActive(false);
}
void POINode::OnDestroyed() {
  DestroyPOIName();
  if (m_levelRequirementView) Destroy(&m_levelRequirementView->Owner());
}

// --- Taps ---

void POINode::OnClickedLocation(bool a_show, bool a_isPvE, bool a_touchDown) {
  const InputManager* input = InputManager::Instance();
  if (!(input && input->m_skipBlockingUICheck) && InputManager::IsPointerOverUI()) return;
  if (!a_touchDown) {
    OnClickedLocation(a_show, a_isPvE);
  } else if (m_touchDownSound) {
    m_touchDownSound->Play(this);
  }
}

// Returns the last unlocked point that uses the same node, or null. Meteors are only replaced by meteors, and other
// points by other points.
static Ref<MapPOIData> OpenNeighbour(const MapPOIData& a_point) {
  const WorldMapClientManager* map = WorldMapClientManager::Instance();
  const RegionInstance* region = map ? map->CurrentRegion() : nullptr;
  Ref<MapPOIData> found;
  if (!region) return found;
  const MapPOITemplate& own = *a_point.Template();
  for (const Ref<MapPOIData>& point : region->Data()->m_pois) {
    const MapPOITemplate* type = point->Template();
    if (type && type->IsPeriodicPOI() == own.IsPeriodicPOI() && type->m_poiNode == own.m_poiNode &&
        point->MeetsUnlockRequirements()) {
      found = point;
    }
  }
  return found;
}

void POINode::OnClickedLocation(bool /*a_show*/, bool /*a_isPvE*/) {
  if (!m_data || !Active) return;
  if (!m_data->MeetsUnlockRequirements()) {
    m_townData = nullptr;
    if (const Ref<MapPOIData> neighbour = OpenNeighbour(*m_data)) SetupNode(neighbour);
  }
  if (m_townData && m_townData->Dirty) ResetTownData();
  if (auto* tint = Owner().GetInChildren<TintCurveBehaviour>()) tint->SetActiveCurve(c_selectTintCurve, 1);
  ScoutButtonClicked();
}

static bool HasRoomForCrystals() {
  return Current::Player()->Data->Info->CrystalInventory->IsCrystalSlotAvalible();
}

void POINode::ScoutButtonClicked() {
  MapPOITemplate& type = *m_data->Template();
  if (!Template() || RegionID() != type.m_templateID) Initialize(type.m_templateID, true, type.m_poiLocation, &type);
  const bool isOpen = CanBeEntered(*m_data);
  if (isOpen && !HasRoomForCrystals() && m_data->CanGiveCrystal()) {
    QorvPlatformMessageBox::QorvOKorAlt(
        CrystalInventoryDataManager::Get().Manifest->InventoryFullMessage,
        GameSettings::Screens().ArtifactInventoryText(),
        [self = Ref(this)] {
          if (!self) return;
          // The point may have closed in the meantime. ScoutButtonClicked then shows a message.
          CanBeEntered(*self->m_data) ? self->EnterPOI() : self->ScoutButtonClicked();
        },
        [self = Ref(this)] {
          if (self) self->GoToArtifactArsenal();
        });
    return;
  }
  if (isOpen) {
    if (m_tappedSound) m_tappedSound->Play(this);
    EnterPOI();
    return;
  }
  const int32_t level = m_data->RequiredTownLevelForUnlock();
  const bool isLevelTooLow = Current::Player()->TownLevel() < level;
  const auto needed = New<MadlibBlock>();
  needed->AddArg("LEVEL", level);
  HUDFloatyTxt::EmitFloatyText(isLevelTooLow ? m_townLevelTooLow : m_inaccessibleText, {}, 2,
                               HUDFloatyTxt::MsgType::GENERIC_LIMITER, isLevelTooLow ? needed : nullptr);
}

void POINode::EnterPOI() {
  if (POIEnteredAction) POIEnteredAction();
  const WorldMapClientManager* map = WorldMapClientManager::Instance();
  TownScreensPort::Get().Scout(*this, map && map->CurrentRegion() && map->CurrentRegion()->EventComponent);
}
void POINode::GoToArtifactArsenal() {
  TownScreensPort::Get().OpenCrystalLibrary();
}

}  // namespace qorv
