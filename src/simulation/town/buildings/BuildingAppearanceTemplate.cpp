#include "simulation/town/buildings/BuildingAppearanceTemplate.h"

#include "foundation/json/JsonMarks.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "platform/pools/PrefillHelper.h"
#include "serialization/ETLAttributes.h"
#include "simulation/ports/BuildingViewPort.h"

namespace qorv {

QORV_DESCRIBE(BuildingAppearanceTemplate) {
  type.Namespace("QorvSim.Common");
  type.With(New<JsonOptIn>());
  type.With(New<ETLObjectAttribute>("buildingappearancetemplate"));
  type.Add("m_templateID", &Self::m_templateID).InJson().With(New<ETLDataAttribute>());
  type.Add("m_buildingTemplateID", &Self::m_buildingTemplateID).InJson().With(New<ETLDataAttribute>());
  type.Add("m_displayName", &Self::m_displayName).InJson();
  type.Add("m_prefabID", &Self::m_prefabID).InJson();
  type.Add("m_spriteTID", &Self::m_spriteTID).InJson();
  type.Method("DisplayNameKey", &Self::DisplayNameKey).With(New<ETLDataAttribute>());
}

BuildingAppearanceTemplate::BuildingAppearanceTemplate() = default;
BuildingAppearanceTemplate::~BuildingAppearanceTemplate() = default;

std::string BuildingAppearanceTemplate::DisplayNameKey() const {
  return m_displayName ? m_displayName->SectionKey() : std::string();
}

InterfaceRef<BuildingView> BuildingAppearanceTemplate::Instantiate() const {
  return BuildingViewPort::Get().AcquireView(m_prefabID);
}
void BuildingAppearanceTemplate::DoneWithObject(BuildingView* a_object) const {
  if (a_object) BuildingViewPort::Get().ReleaseView(*a_object, m_prefabID);
}
void BuildingAppearanceTemplate::Preload() const {
  PrefillHelper::CacheAndPrefillAsync(m_prefabID, 1, 1);
}

}  // namespace qorv
