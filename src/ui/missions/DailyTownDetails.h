// A point of the map that is a target today: its name, the level that it needs, whose region it lies in.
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
  // Set in the tree; each may be missing.
  Ref<Label> m_nameTxt;
  Ref<Label> m_levelTxt;
  Ref<Picture> m_factionIcon;
};

}  // namespace qorv
