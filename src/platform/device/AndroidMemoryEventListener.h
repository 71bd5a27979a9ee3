// Receives the low-memory notifications of Android and calls the registered callbacks. Created by the first call of
// OS::SetTrimMemoryCallback or OS::SetLowMemoryCallback.
#pragma once

#include <functional>

#include "foundation/events/Event.h"
#include "platform/instances/Singleton.h"

namespace qorv {

class LogSubSystem;

class AndroidMemoryEventListener final : public MonoSingleton<AndroidMemoryEventListener> {
  QORV_TYPE(AndroidMemoryEventListener, MonoSingleton<AndroidMemoryEventListener>)
 public:
  // The trim levels of Android.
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
  // Called by the device's plug-in, by name.
  void HandleTrimMemory(const std::string& message);
  void HandleLowMemory(const std::string& message);
};

}  // namespace qorv
