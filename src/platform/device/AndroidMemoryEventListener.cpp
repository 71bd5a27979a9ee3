#include "platform/device/AndroidMemoryEventListener.h"

#include "engine/device/NativeBridge.h"
#include "foundation/logging/Log.h"
#include "foundation/text/Numbers.h"

namespace qorv {

QORV_DESCRIBE(AndroidMemoryEventListener) {
  QORV_METHODS(HandleTrimMemory, HandleLowMemory);
}

LogSubSystem& AndroidMemoryEventListener::SubSys = LogSubSystem::Create("LowMem", LogLevel::All);

void AndroidMemoryEventListener::OnCreateInstance() {
  Owner().SetName("QVAndroidMemoryEventListener");  // the device's plug-in sends its messages to this name
  const auto activity =
      NativeBridge::Class("com.Felderwyn.player.FelderwynActivity").Call<NativeObject>("getCurrentActivity");
  if (activity) activity.Call("EnableMemoryNotifications");
}

void AndroidMemoryEventListener::RegisterTrimMemoryCallback(std::function<void(int32_t)> a_callback) {
  m_androidTrimMemoryEvent.Add(nullptr, std::move(a_callback));
}
void AndroidMemoryEventListener::RegisterLowMemoryCallback(std::function<void()> a_callback) {
  m_androidLowMemoryEvent.Add(nullptr, std::move(a_callback));
}

void AndroidMemoryEventListener::HandleTrimMemory(const std::string& message) {
  int32_t level;
  if (TryParse(message, level)) m_androidTrimMemoryEvent.Raise(level);
}
void AndroidMemoryEventListener::HandleLowMemory(const std::string& /*message*/) {
  m_androidLowMemoryEvent.Raise();
}

}  // namespace qorv
