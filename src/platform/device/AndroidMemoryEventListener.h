// Hears from the phone that memory runs short, and tells whoever registered. It is made when the first one does so,
// through OS::SetTrimMemoryCallback and OS::SetLowMemoryCallback.
#pragma once

#include <functional>

#include "foundation/events/Event.h"
#include "platform/instances/Singleton.h"

namespace qorv {

class LogSubSystem;

class AndroidMemoryEventListener final : public MonoSingleton<AndroidMemoryEventListener> {
  QORV_TYPE(AndroidMemoryEventListener, MonoSingleton<AndroidMemoryEventListener>)
 public:
  // The phone's trim levels.
  static constexpr int32_t TRIM_MEMORY_COMPLETE = 80;
  static constexpr int32_t TRIM_MEMORY_MODERATE = 60;
  static constexpr int32_t TRIM_MEMORY_BACKGROUND = 40;
  static constexpr int32_t TRIM_MEMORY_UI_HIDDEN = 20;
  static constexpr int32_t TRIM_MEMORY_RUNNING_CRITICAL = 15;
  static constexpr int32_t TRIM_MEMORY_RUNNING_LOW = 10;
  static constexpr int32_t TRIM_MEMORY_RUNNING_MODERATE = 5;

  static LogSubSystem& SubSys;

  Event<int32_t> m_androidTrimMemoryEvent;  // the trim level
  Event<> m_androidLowMemoryEvent;

  void RegisterTrimMemoryCallback(std::function<void(int32_t)> a_callback);
  void RegisterLowMemoryCallback(std::function<void()> a_callback);

  bool DestroyGameObjectOnQuit() const override { return true; }
  void OnCreateInstance() override;

 private:
  // Called by the phone, by name.
  void HandleTrimMemory(const std::string& message);
  void HandleLowMemory(const std::string& message);
};

}  // namespace qorv
