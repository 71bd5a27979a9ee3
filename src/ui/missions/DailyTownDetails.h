// Shows one of today's target points on the map: its name, the required level and the faction of its region.
#pragma once

#include "engine/scene/Component.h"

namespace qorv {

class Label;
class MapPOITemplate;
class Picture;

class DailyTownDetails final : public Component {
  QORV_TYPE(DailyTownDetails, Component)
 public:
  DailyTownDetails();
  ~DailyTownDetails() override;

  void Init(const MapPOITemplate& a_poiTemplate);

 private:
  // Set by the .tree file. Each may be null.
  Ref<Label> m_nameTxt;
  Ref<Label> m_levelTxt;
  Ref<Picture> m_factionIcon;
};

}  // namespace qorv
