// The adapters of outside marketing services, one for each class that the text resource
// "ReflectionFiles/MarketingInterfaceTypes" names. Whoever has something to tell asks for the adapter, and goes without
// when there is none:
//
//   if (auto* attribution = QVClientMarketing::Instance()->GetMarketingObject<AppsFlyerMarketing>()) ...
#pragma once

#include <map>
#include <string>
#include <utility>
#include <vector>

#include "foundation/events/Event.h"
#include "platform/instances/Singleton.h"

namespace qorv {

class IMarketingObject {
  QORV_INTERFACE(IMarketingObject)
  virtual ~IMarketingObject() = default;
  virtual void Initialize() = 0;
};

// Tells the attribution service what players reach. This build has none: what would go there is raised as an event.
class AppsFlyerMarketing final : public Object, public IMarketingObject {
  QORV_TYPE(AppsFlyerMarketing, Object)
 public:
  using Values = std::vector<std::pair<std::string, std::string>>;
  static Event<const std::string&, const Values&> OnRichEvent;

  AppsFlyerMarketing() = default;
  void Initialize() override {}
  void PostRichEvent(const std::string& a_eventName, const Values& a_eventValues = {});
};

class QVClientMarketing final : public MonoSingleton<QVClientMarketing> {
  QORV_TYPE(QVClientMarketing, MonoSingleton<QVClientMarketing>)
 public:
  QVClientMarketing();
  ~QVClientMarketing() override;
  bool DestroyGameObjectOnQuit() const override { return true; }
  void OnCreateInstance() override;

  template <class T>
  T* GetMarketingObject() const {
    return As<T>(Find(T::StaticType()));
  }

 private:
  Object* Find(const TypeInfo& a_type) const;

  std::map<std::string, Ref<Object>> m_objects;  // by the name of their class
};

}  // namespace qorv
