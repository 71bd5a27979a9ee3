// Connects the location of a point of interest with its battle layout and its star limits.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/content/TemplateObject.h"

namespace qorv {

class LocalizationText;
class POIData;

class POIInfo : public Object {
  QORV_TYPE(POIInfo, Object)
 public:
  POIInfo();
  ~POIInfo() override;
  std::string DisplayNameKey() const;
  int32_t RegionID() const;  // -1 if there is no layout

  std::string m_keyName;
  Ref<LocalizationText> m_name;
  int32_t m_tid = 0;
  int32_t m_level = 0;  // the level of the units there
  int32_t m_minStars = 2;
  int32_t m_maxStars = 3;
  Ref<qorv::POIData> m_poiData;
};

class POITemplate : public TemplateObject {
  QORV_TYPE(POITemplate, TemplateObject)
 public:
  POITemplate();
  ~POITemplate() override;

  // Both load the layout first.
  qorv::POIInfo* POIInfo();
  qorv::POIData* POIData();
  void LoadLayout(bool a_force);

 private:
  Ref<qorv::POIInfo> m_poiInfo;
  bool m_layoutLoaded = false;
};

class POIInfoListTemplate : public TemplateObject {
  QORV_TYPE(POIInfoListTemplate, TemplateObject)
 public:
  const std::vector<Ref<POITemplate>>& POITemplates() const { return m_poiTemplates; }
  POITemplate* GetPOIInfo(std::string_view a_name) const;
  POITemplate* GetPOIInfoByRegionName(std::string_view a_regionName) const;  // the first whose name ends with it
  std::vector<Ref<POITemplate>> GetAllPOIsWithRegionID(int32_t a_regionID) const;
  POITemplate* GetPOIWithRegionID(int32_t a_regionID) const;

 private:
  std::vector<Ref<POITemplate>> m_poiTemplates;
};

}  // namespace qorv
