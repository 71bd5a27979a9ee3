/*
 * Loads the manifests of the data managers. LoadManifest picks the source by id: 0 leads to
 * ReadManifest and a JSON text resource, any other id to an authored asset that a new manifest
 * copies. Standard exceptions while a manifest is read or filled are logged and end in null, so
 * one bad manifest does not stop the start-up. ThrowMissingManager serves ManagerOf::Get, which
 * needs an instance.
 */
#include "simulation/game/CoreManager.h"

#include "engine/content/Content.h"
#include "foundation/Errors.h"
#include "foundation/json/JsonMarks.h"
#include "foundation/json/JsonRecords.h"
#include "foundation/logging/Log.h"
#include "foundation/types/Describe.h"
#include "serialization/json/SerializerBridge.h"
#include "storage/PersistSerializer.h"

namespace qorv {

QORV_DESCRIBE(CoreManifest) {
  type.Namespace("QorvSim.Common");
}
QORV_DESCRIBE(CoreManager) {
  type.Namespace("QorvSim.Common");
  type.With(New<JsonCreation>(false));  // managers are singletons
}

LogSubSystem& CoreManager::SubSys = LogSubSystem::Create("CoreManager", LogLevel::All, LogLevel::Status);

// Reads the text resource of a manifest. The text may be a serialized object with its type, or only the manifest's
// fields.
static Ref<CoreManifest> ReadManifest(const TypeInfo& a_class) {
  const Ref<TextResource> resource = Content::Load<TextResource>("ConfigFiles/Manifest/" + a_class.Name());
  if (!resource) return nullptr;
  const std::string text(resource->Text());
  try {
    const Ref<CoreManifest> tagged = SerializerBridge::Load(text).GetObject<CoreManifest>();
    // A tagged object of another type is not returned. The text is then parsed again as the bare
    // fields of a_class.
    if (tagged && tagged->Type().Is(a_class)) return tagged;
    return As<CoreManifest>(
        JsonRecords::ReadObject(Json::Parse(text), a_class, PersistSerializer::JSerializerSettings()));
  } catch (const std::exception& error) {
    log::Final(CoreManager::SubSys.Error() + "The text of the " + a_class.Name() + " cannot be read: " + error.what());
    return nullptr;
  }
}

Ref<CoreManifest> CoreManager::LoadManifest(const TypeInfo& a_class, int32_t a_tid) {
  if (a_tid == 0) return ReadManifest(a_class);
  const Ref<EngineObject> asset = Content::Resolve(TemplateObject::StaticType(), std::to_string(a_tid));
  if (!asset) {
    log::Final(SubSys.Warning() + "There is no asset " + a_tid + " for " + a_class.Name());
    return nullptr;
  }
  // The manifest is created from the runtime type, because the template parameter of
  // LoadManifestJSON is no longer known here.
  const Ref<CoreManifest> manifest = As<CoreManifest>(a_class.Create());
  try {
    // A false result is logged and falls through to the final null, just like an exception, so a
    // half-filled manifest never reaches the manager.
    if (manifest->InitFromAsset(As<TemplateObject>(asset.Get()))) return manifest;
    log::Final(SubSys.Error() + "The asset " + a_tid + " is no " + a_class.Name());
  } catch (const std::exception& error) {
    log::Final(SubSys.Error() + "The " + a_class.Name() + " cannot be used: " + error.what());
  }
  return nullptr;
}

void ThrowMissingManager(const TypeInfo& a_class) {
  throw MissingObject("There is no " + a_class.Name() +
                      ". CreateQorvGameManagers.cpp lists the managers, which are created after the first frame.");
}

}  // namespace qorv
