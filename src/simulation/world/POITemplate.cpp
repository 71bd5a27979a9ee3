/*
 * Finds points of interest by name or region and prepares their layouts on first use. The searches
 * in POIInfoListTemplate read each point through POITemplate::POIInfo, which calls LoadLayout, so
 * a search also loads the layouts of the points that it tests. Null points are skipped. A search
 * for one point stops at the first match and returns null if there is none.
 */
#include "simulation/world/POITemplate.h"

#include <algorithm>

#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "serialization/ETLAttributes.h"
#include "simulation/world/POIData.h"

namespace qorv {

QORV_DESCRIBE(POIInfo) {
  type.With(New<ETLObjectAttribute>("poi_info"));
  type.Add("m_keyName", &Self::m_keyName).With(New<ETLDataAttribute>("FileName"));
  QORV_FIELDS(m_name, m_tid, m_level, m_minStars, m_maxStars, m_poiData);
  type.Method("DisplayNameKey", &Self::DisplayNameKey).With(New<ETLDataAttribute>());
  type.Method("RegionID", &Self::RegionID).With(New<ETLDataAttribute>());
}
QORV_DESCRIBE(POITemplate) {
  type.With(New<CreateETLObjectTypeAttribute>("POITemplate"));
  QORV_FIELDS(m_poiInfo);
}
QORV_DESCRIBE(POIInfoListTemplate) {
  type.With(New<CreateETLObjectTypeAttribute>("POIInfoListTemplate"));
  QORV_FIELDS(m_poiTemplates);
}

POIInfo::POIInfo() = default;
POIInfo::~POIInfo() = default;
std::string POIInfo::DisplayNameKey() const {
  return m_name ? m_name->SectionKey() : std::string();
}
int32_t POIInfo::RegionID() const {
  return m_poiData ? m_poiData->RegionID : -1;
}

// Inside the class, POIInfo is the name of the method, so the type needs its namespace.
POITemplate::POITemplate() : m_poiInfo(New<qorv::POIInfo>()) {}
POITemplate::~POITemplate() = default;

POIInfo* POITemplate::POIInfo() {
  LoadLayout(false);
  return m_poiInfo.Get();
}
POIData* POITemplate::POIData() {
  const qorv::POIInfo* info = POIInfo();
  return info ? info->m_poiData.Get() : nullptr;
}
void POITemplate::LoadLayout(bool a_force) {
  if (m_layoutLoaded && !a_force) return;
  // m_layoutLoaded stays false if a part is missing, so a later call tries again. Once it is true,
  // PostLoad runs again only with a_force.
  if (!m_poiInfo || !m_poiInfo->m_poiData || !m_poiInfo->m_poiData->LayoutData) return;
  m_poiInfo->m_poiData->LayoutData->PostLoad();
  m_layoutLoaded = true;
}

template <class Test>
static POITemplate* FindPoint(const std::vector<Ref<POITemplate>>& a_points, const Test& a_test) {
  const auto found = std::ranges::find_if(a_points, [&](const Ref<POITemplate>& a_point) {
    const qorv::POIInfo* info = a_point ? a_point->POIInfo() : nullptr;
    return info && a_test(*info);
  });
  return found == a_points.end() ? nullptr : found->Get();
}
POITemplate* POIInfoListTemplate::GetPOIInfo(std::string_view a_name) const {
  return FindPoint(m_poiTemplates, [&](const auto& a_info) { return a_info.m_keyName == a_name; });
}
POITemplate* POIInfoListTemplate::GetPOIInfoByRegionName(std::string_view a_regionName) const {
  // The name "north" finds a point called "coast_north". An empty name matches the first point
  // that has an info.
  return FindPoint(m_poiTemplates, [&](const auto& a_info) { return a_info.m_keyName.ends_with(a_regionName); });
}
std::vector<Ref<POITemplate>> POIInfoListTemplate::GetAllPOIsWithRegionID(int32_t a_regionID) const {
  std::vector<Ref<POITemplate>> result;
  for (const Ref<POITemplate>& point : m_poiTemplates) {
    const qorv::POIInfo* info = point ? point->POIInfo() : nullptr;
    // RegionID is -1 for a point without m_poiData, so a search for -1 returns those points.
    if (info && info->RegionID() == a_regionID) result.push_back(point);
  }
  return result;
}
POITemplate* POIInfoListTemplate::GetPOIWithRegionID(int32_t a_regionID) const {
  return FindPoint(m_poiTemplates, [&](const auto& a_info) { return a_info.RegionID() == a_regionID; });
}

}  // namespace qorv
