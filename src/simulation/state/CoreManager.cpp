#include "simulation/state/CoreManager.h"

#include "engine/content/Content.h"
#include "foundation/logging/Log.h"
#include "foundation/types/Describe.h"
#include "serialization/json/SerializerBridge.h"

namespace qorv {

QORV_DESCRIBE(CoreManifest) {
  type.Namespace("QorvSim.Common");
}
QORV_DESCRIBE(CoreManager) {
  type.Namespace("QorvSim.Common");
}

LogSubSystem& CoreManager::SubSys = LogSubSystem::Create("CoreManager", LogLevel::All, LogLevel::Status);

static Ref<CoreManifest> ReadManifest(const TypeInfo& a_class) {
  const Ref<TextResource> text = Content::Load<TextResource>("ConfigFiles/Manifest/" + a_class.Name());
  if (!text) return nullptr;
  const Value manifest = SerializerBridge::Load(std::string(text->Text()));
  return manifest.GetObject<CoreManifest>();
}

Ref<CoreManifest> CoreManager::LoadManifest(const TypeInfo& a_class, int32_t a_tid) {
  if (a_tid == 0) return ReadManifest(a_class);
  const Ref<EngineObject> asset = Content::Refer(TemplateObject::StaticType(), std::to_string(a_tid));
  if (!asset) {
    log::Final(SubSys.Warning() + "There is no asset " + a_tid + " for " + a_class.Name());
    return nullptr;
  }
  const Ref<CoreManifest> manifest = As<CoreManifest>(a_class.Create());
  if (manifest->InitFromAsset(As<TemplateObject>(asset.Get()))) return manifest;
  log::Final(SubSys.Error() + "The asset " + a_tid + " is no " + a_class.Name());
  return nullptr;
}

}  // namespace qorv
