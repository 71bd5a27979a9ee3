#include "analytics/attribution/QVClientMarketing.h"

#include "foundation/types/Describe.h"
#include "platform/instances/ReflectionFile.h"

namespace qorv {

QORV_DESCRIBE_INTERFACE(IMarketingObject) {}
QORV_DESCRIBE(QVClientMarketing) {}

QVClientMarketing::QVClientMarketing() = default;
QVClientMarketing::~QVClientMarketing() = default;

static void NotifyAdapter(Object& a_adapter, const char* a_notification) {
  if (const MethodInfo* method = a_adapter.Type().FindMethod(a_notification, {})) method->Call(&a_adapter);
}
void QVClientMarketing::Notify(const char* a_notification) const {
  for (const auto& [name, adapter] : m_objects) NotifyAdapter(*adapter, a_notification);
}

void QVClientMarketing::OnCreateInstance() {
  const auto isAdapter = [](const TypeInfo& a_type) { return a_type.Is(TypeOf<IMarketingObject>()); };
  for (const TypeInfo* type : ReflectionFile::LoadTypes("MarketingInterfaceTypes", isAdapter)) {
    if (m_objects.contains(type->Name())) continue;
    const Ref<Object> object = type->Create();
    auto* adapter = As<IMarketingObject>(object.Get());
    if (!adapter) continue;
    adapter->Initialize();
    NotifyAdapter(*object, "Awake");
    m_objects.emplace(type->Name(), object);
  }
}

void QVClientMarketing::OnDestroyed() {
  Notify("OnDestroy");
  MonoSingleton::OnDestroyed();
}

Object* QVClientMarketing::Find(const TypeInfo& a_type) const {
  const auto found = m_objects.find(a_type.Name());
  return found == m_objects.end() ? nullptr : found->second.Get();
}

}  // namespace qorv
