#include "serialization/ports/AssetPort.h"

#include "engine/scene/EngineObject.h"

namespace qorv {
namespace {

class NoAssets : public AssetPort {
 public:
  int GetTIDFromObject(const EngineObject&) override { return 0; }
  int FindIDByObjectName(const std::string&) override { return 0; }
  Ref<EngineObject> LoadAsset(int) override { return nullptr; }
  std::optional<std::string> LoadText(const std::string&) override { return std::nullopt; }
  bool BundlesEnabled() override { return false; }
};

NoAssets s_noAssets;
AssetPort* s_port = &s_noAssets;

}  // namespace

AssetPort* AssetPort::Get() {
  return s_port;
}
void AssetPort::Install(AssetPort* a_port) {
  s_port = a_port ? a_port : &s_noAssets;
}

}  // namespace qorv
