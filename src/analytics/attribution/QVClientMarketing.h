// Creates the adapters for external marketing services, one for each class listed in the text resource
// "ReflectionFiles/MarketingInterfaceTypes". Adapters may be missing:
//
//   if (auto* attribution = QVClientMarketing::Get().GetMarketingObject<AppsFlyerMarketing>()) ...
#pragma once

#include <map>
#include <string>
#include <vector>

#include "platform/instances/Singleton.h"

namespace qorv {

class IMarketingObject {
  QORV_INTERFACE(IMarketingObject)
  virtual ~IMarketingObject() = default;
  virtual void Initialize() = 0;
  virtual bool PostEvent(const std::string& a_event, const std::vector<Value>& a_params) = 0;
};

class QVClientMarketing final : public MonoSingleton<QVClientMarketing> {
  QORV_TYPE(QVClientMarketing, MonoSingleton<QVClientMarketing>)
 public:
  QVClientMarketing();
  ~QVClientMarketing() override;
  bool DestroyGameObjectOnQuit() const override { return true; }
  void OnCreateInstance() override;
  void OnDisabled() override { Notify("OnDisable"); }
  void OnDestroyed() override;

  template <class T>
  T* GetMarketingObject() const {
    return As<T>(Find(T::StaticType()));
  }

 private:
  Object* Find(const TypeInfo& a_type) const;
  void Notify(const char* a_notification) const;  // calls the method with this name on all adapters that have it

  std::map<std::string, Ref<Object>> m_objects;  // by class name
};

}  // namespace qorv
