#include "analytics/attribution/QVClientMarketing.h"

#include "foundation/types/Describe.h"
#include "platform/instances/ReflectionFile.h"

namespace qorv {

QORV_DESCRIBE_INTERFACE(IMarketingObject) {}
QORV_DESCRIBE(QVClientMarketing) {}
QORV_DESCRIBE(AppsFlyerMarketing) {
  type.Implements<IMarketingObject>();
}

Event<const std::string&, const AppsFlyerMarketing::Values&> AppsFlyerMarketing::OnRichEvent;

void AppsFlyerMarketing::PostRichEvent(const std::string& a_eventName, const Values& a_eventValues) {
  OnRichEvent.Raise(a_eventName, a_eventValues);
}

QVClientMarketing::QVClientMarketing() = default;
QVClientMarketing::~QVClientMarketing() = default;

void QVClientMarketing::OnCreateInstance() {
  const auto isAdapter = [](const TypeInfo& a_type) { return a_type.Is(TypeOf<IMarketingObject>()); };
  for (const TypeInfo* type : ReflectionFile::LoadTypes("MarketingInterfaceTypes", isAdapter)) {
    if (m_objects.contains(type->Name())) continue;
    const Ref<Object> object = type->Create();
    auto* adapter = As<IMarketingObject>(object.Get());
    if (!adapter) continue;
    adapter->Initialize();
    m_objects.emplace(type->Name(), object);
  }
}

Object* QVClientMarketing::Find(const TypeInfo& a_type) const {
  const auto found = m_objects.find(a_type.Name());
  return found == m_objects.end() ? nullptr : found->second.Get();
}

}  // namespace qorv
