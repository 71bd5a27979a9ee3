// Describes a live event: when it runs, which components it has, and how the screens show it. QorvEventManager finds it
// by its id.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "foundation/Ref.h"

namespace qorv {

class LocalizationText;
class QorvEventLifetimeControllerTemplate;

// A component of the event. The id is that of a template of the component's type, or for a thermometer that of its
// progress bar.
class QorvEventComponentData : public Object {
  QORV_TYPE(QorvEventComponentData, Object)
 public:
  enum class ComponentType : int32_t { None, Thermometer, Map, Market, PriceChange, Leaderboard };

  int32_t m_componentID = 0;
  ComponentType m_componentType = ComponentType::None;
};
QORV_ENUM(QorvEventComponentData::ComponentType)

// Names the controller that decides when the player needs a new instance.
class QorvEventLifetimeControllerData : public Object {
  QORV_TYPE(QorvEventLifetimeControllerData, Object)
 public:
  enum class LifetimeControllerType : int32_t { NONE, WORLDEVENT, MISSIONEVENT };

  LifetimeControllerType m_controllerType = LifetimeControllerType::NONE;
  int32_t m_controllerTemplateID = 0;
};
QORV_ENUM(QorvEventLifetimeControllerData::LifetimeControllerType)

class QorvEventTemplate : public Object {
  QORV_TYPE(QorvEventTemplate, Object)
 public:
  using ComponentType = QorvEventComponentData::ComponentType;
  using LifetimeControllerType = QorvEventLifetimeControllerData::LifetimeControllerType;
  enum class EventRecycleFlags : int32_t { None = 0, Crystal = 1 };  // bit flags
  enum class TimerDisplayMode : int32_t { TimeRemaining, ComingSoon };
  enum class Preview3DModelType : int32_t { None, Unit, Building };
  enum class ResourceOverrideType : int32_t { NONE, GOLD, TP, DUST, STARS };

  QorvEventTemplate();
  ~QorvEventTemplate() override;

  std::string GetListenerName() const;  // the name of the routine that waits for the end of an instance
  LifetimeControllerType ControllerType() const;
  QorvEventLifetimeControllerTemplate* GetLifetimeControllerTemplate() const;  // may return null
  std::vector<Ref<QorvEventComponentData>> GetComponentsByType(ComponentType a_type) const;
  bool CanRecycle(EventRecycleFlags a_flags) const;  // whether all of them are accepted

  int32_t m_templateID = 0;
  Ref<QorvEventLifetimeControllerData> m_lifetimeControllerData;
  std::string DebugName;
  int32_t m_boosterID = 0;
  std::vector<Ref<QorvEventComponentData>> m_components;
  EventRecycleFlags m_recycleFlags = EventRecycleFlags::None;  // what the player can give up for progress
  Ref<LocalizationText> TitleText;
  Ref<LocalizationText> DescriptionText;
  int32_t m_thumbnailTID = 0;
  int32_t m_eventUITID = 0;  // the event's screen
  TimerDisplayMode m_timerDisplayMode = TimerDisplayMode::TimeRemaining;
  Preview3DModelType m_previewModelType = Preview3DModelType::None;
  int32_t m_previewModelID = 0;  // a unit or tower; no preview if less than 1
  // The resource whose icon the progress banners show.
  ResourceOverrideType m_overrideResourceType = ResourceOverrideType::NONE;
};
QORV_ENUM(QorvEventTemplate::EventRecycleFlags)
QORV_ENUM(QorvEventTemplate::TimerDisplayMode)
QORV_ENUM(QorvEventTemplate::Preview3DModelType)
QORV_ENUM(QorvEventTemplate::ResourceOverrideType)

}  // namespace qorv
