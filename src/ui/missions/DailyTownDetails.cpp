#include "ui/missions/DailyTownDetails.h"

#include "client/NotBuilt.h"
#include "engine/screen/Label.h"
#include "engine/screen/Picture.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(DailyTownDetails) {
  type.Add("m_nameTxt", &Self::m_nameTxt);
  type.Add("m_levelTxt", &Self::m_levelTxt);
  type.Add("m_factionIcon", &Self::m_factionIcon);
}
DailyTownDetails::DailyTownDetails() = default;
DailyTownDetails::~DailyTownDetails() = default;
void DailyTownDetails::Init(const MapPOITemplate& /*a_poiTemplate*/) {
  NotBuilt("DailyTownDetails::Init");
}

}  // namespace qorv
