// What the attribution service tells of where a player came from: who invited him, and which link has started the game.
// This build has no such service; whoever asks finds nothing.
#pragma once

#include <optional>
#include <string>

#include "foundation/events/Event.h"
#include "foundation/json/Json.h"
#include "platform/instances/Singleton.h"
#include "platform/ports/ServiceManagers.h"

namespace qorv {

class AppsFlyerInstallData {
 public:
  // Empty for a text that cannot be read.
  static AppsFlyerInstallData Parse(const std::string& a_data);

  std::string CustomField1;  // the handle of the player who invited this one
  std::string CustomField2;  // the invitation
};

struct AppsFlyerLaunchData {
  Json FullObject;
  std::string DeepLinkLocation() const { return FullObject["af_dp"].AsText().value_or(""); }
};

struct AppsFlyerTrackerCallbacks {
  static Event<const std::string&> ReceivedConversionData;
};

class AppsFlyerManager final : public MonoSingleton<AppsFlyerManager>, public IAppsFlyerManager {
  QORV_TYPE(AppsFlyerManager, MonoSingleton<AppsFlyerManager>)
 public:
  bool DestroyGameObjectOnQuit() const override { return true; }
  const std::optional<AppsFlyerInstallData>& GetInstallData() const { return InstallData; }
  const std::optional<AppsFlyerLaunchData>& GetLaunchData() const { return LaunchData; }

  // As the service has delivered them.
  std::optional<AppsFlyerInstallData> InstallData;
  std::optional<AppsFlyerLaunchData> LaunchData;
};

}  // namespace qorv
