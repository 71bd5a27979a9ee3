/*
 * Registers the fields and enum values of the live event template and its two data types with the
 * type system, and answers questions about a template from those fields. The template names its
 * lifetime controller only by type and id, so the controller itself is looked up through
 * QorvEventManager at each call. None of the queries changes the template.
 */
#include "simulation/world/events/QorvEventTemplate.h"

#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "simulation/world/events/QorvEventManager.h"

namespace qorv {

QORV_DESCRIBE_ENUM(QorvEventComponentData::ComponentType) {
  type.In<QorvEventComponentData>();
  QORV_MEMBERS(QorvEventComponentData::ComponentType, None, Thermometer, Map, Market, PriceChange, Leaderboard);
}
QORV_DESCRIBE(QorvEventComponentData) {
  QORV_FIELDS(m_componentID, m_componentType);
}
QORV_DESCRIBE_ENUM(QorvEventLifetimeControllerData::LifetimeControllerType) {
  type.In<QorvEventLifetimeControllerData>();
  QORV_MEMBERS(QorvEventLifetimeControllerData::LifetimeControllerType, NONE, WORLDEVENT, MISSIONEVENT);
}
QORV_DESCRIBE(QorvEventLifetimeControllerData) {
  QORV_FIELDS(m_controllerType, m_controllerTemplateID);
}
QORV_DESCRIBE_ENUM(QorvEventTemplate::EventRecycleFlags) {
  type.In<QorvEventTemplate>();
  QORV_MEMBERS(QorvEventTemplate::EventRecycleFlags, None, Crystal);
}
QORV_DESCRIBE_ENUM(QorvEventTemplate::TimerDisplayMode) {
  type.In<QorvEventTemplate>();
  QORV_MEMBERS(QorvEventTemplate::TimerDisplayMode, TimeRemaining, ComingSoon);
}
QORV_DESCRIBE_ENUM(QorvEventTemplate::Preview3DModelType) {
  type.In<QorvEventTemplate>();
  QORV_MEMBERS(QorvEventTemplate::Preview3DModelType, None, Unit, Building);
}
QORV_DESCRIBE_ENUM(QorvEventTemplate::ResourceOverrideType) {
  type.In<QorvEventTemplate>();
  QORV_MEMBERS(QorvEventTemplate::ResourceOverrideType, NONE, GOLD, TP, DUST, STARS);
}
QORV_DESCRIBE(QorvEventTemplate) {
  QORV_FIELDS(m_templateID, m_lifetimeControllerData, DebugName, m_boosterID, m_components, m_recycleFlags, TitleText,
              DescriptionText, m_thumbnailTID, m_eventUITID, m_timerDisplayMode, m_previewModelType, m_previewModelID,
              m_overrideResourceType);
}

// The header only forward-declares LocalizationText, so both are defined here, where the full type
// held by the Ref members is included.
QorvEventTemplate::QorvEventTemplate() = default;
QorvEventTemplate::~QorvEventTemplate() = default;

// The name depends on the template id alone, so two instances of one template share it: id 42
// gives "QorvEventEndListener:42".
std::string QorvEventTemplate::GetListenerName() const {
  return "QorvEventEndListener:" + std::to_string(m_templateID);
}

// NONE stands both for missing controller data and for data whose type is NONE.
QorvEventTemplate::LifetimeControllerType QorvEventTemplate::ControllerType() const {
  return m_lifetimeControllerData ? m_lifetimeControllerData->m_controllerType : LifetimeControllerType::NONE;
}

QorvEventLifetimeControllerTemplate* QorvEventTemplate::GetLifetimeControllerTemplate() const {
  if (!m_lifetimeControllerData) return nullptr;
  // The id is looked up together with the type, so both fields must match the intended controller.
  return QorvEventManager::Get().GetLifetimeControllerTemplate(ControllerType(),
                                                               m_lifetimeControllerData->m_controllerTemplateID);
}

// Keeps the order of m_components and shares the component objects instead of copying them. The
// result is empty if there is no match.
std::vector<Ref<QorvEventComponentData>> QorvEventTemplate::GetComponentsByType(ComponentType a_type) const {
  std::vector<Ref<QorvEventComponentData>> found;
  for (const auto& component : m_components) {
    if (component->m_componentType == a_type) found.push_back(component);
  }
  return found;
}

// Comparing with a_flags, not with 0, demands every requested bit. If Crystal (1) is asked of a
// template with None (0), 0 & 1 is 0, not 1, so the answer is false. Asking for None is true for
// any template.
bool QorvEventTemplate::CanRecycle(EventRecycleFlags a_flags) const {
  return (int32_t(m_recycleFlags) & int32_t(a_flags)) == int32_t(a_flags);
}

}  // namespace qorv
