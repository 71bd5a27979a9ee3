#include "client/world/WorldMapPOI.h"

#include "foundation/logging/Log.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "simulation/game/Current.h"
#include "simulation/game/GameDataContainer.h"
#include "simulation/ports/ClientPort.h"
#include "simulation/town/TownData.h"
#include "simulation/world/POIData.h"
#include "simulation/world/POITemplate.h"

namespace qorv {

QORV_DESCRIBE(WorldMapPOI) {}

LogSubSystem& WorldMapPOI::SubSys = LogSubSystem::Create("WorldMapLandmarkSupplyRun", LogLevel::All);

WorldMapPOI::WorldMapPOI() = default;
WorldMapPOI::~WorldMapPOI() = default;

POITemplate* WorldMapPOI::Template() const {
  return m_poiTemplate.Get();
}
int32_t WorldMapPOI::Level() const {
  const POIData* layout = TemplatePOIData();
  return layout ? layout->Level : -1;
}
int32_t WorldMapPOI::RegionID() const {
  const POIData* layout = TemplatePOIData();
  return layout ? layout->RegionID : -1;
}
POIData* WorldMapPOI::TemplatePOIData() const {
  return m_poiTemplate ? m_poiTemplate->POIData() : nullptr;
}

void WorldMapPOI::Initialize(int32_t a_regionID, bool a_initSupplyRun, const std::string& a_fileName,
                             MapPOITemplate* a_poiData) {
  if (!a_initSupplyRun) return;
  if (a_fileName.empty()) {
    FindSupplyRun(a_regionID);
  } else {
    FindSupplyRun(a_fileName, a_regionID, a_poiData);
  }
}
void WorldMapPOI::FindSupplyRun(int32_t a_regionID) {
  m_poiTemplate = SearchForFileByName(a_regionID);
  if (!m_poiTemplate) m_poiTemplate = LoadPOIWithRegionID(a_regionID);
}
void WorldMapPOI::FindSupplyRun(const std::string& a_fileName, int32_t a_regionID, MapPOITemplate*) {
  m_poiTemplate = SearchForFileByName(a_fileName, a_regionID);
  if (!m_poiTemplate) m_poiTemplate = LoadPOIWithRegionID(a_regionID);
}

void WorldMapPOI::ResetTownData() {
  POIData* layout = TemplatePOIData();
  if (ClientPort::IsInstalled() && layout) {
    m_townData = POIData::MakeTownData(layout, Current::Game(), true);
  }
}
void WorldMapPOI::OnClickedLocation(bool, bool) {
  if (m_townData && m_townData->Dirty) ResetTownData();
}

// --- Layouts. The functions only return templates whose layout is loaded ---

static POIInfoListTemplate* Layouts() {
  const GameDataContainer* settings = GameDataContainer::Instance();
  return settings ? As<POIInfoListTemplate>(settings->POIInfoListTemplate().Get()) : nullptr;
}
POITemplate* WorldMapPOI::SearchForFileByName(const std::string& a_fileName, int32_t) {
  POIInfoListTemplate* list = Layouts();
  POITemplate* found = list ? list->GetPOIInfo(a_fileName) : nullptr;
  return found && found->POIData() ? found : nullptr;
}
POITemplate* WorldMapPOI::SearchForFileByName(int32_t a_regionID) {
  POIInfoListTemplate* list = Layouts();
  POITemplate* found = list ? list->GetPOIInfoByRegionName("0" + std::to_string(a_regionID)) : nullptr;
  return found && found->POIData() && found->POIData()->RegionID == a_regionID ? found : nullptr;
}
POITemplate* WorldMapPOI::LoadPOIWithRegionID(int32_t a_regionID) {
  POIInfoListTemplate* list = Layouts();
  POITemplate* found = list ? list->GetPOIWithRegionID(a_regionID) : nullptr;
  if (found) found->LoadLayout(false);
  return found;
}

}  // namespace qorv
