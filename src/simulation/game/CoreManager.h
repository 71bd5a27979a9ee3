// The base of the data managers: one for each family of content (units, buildings, missions, ...), made once at
// start-up, that loads its manifest and then answers questions by template id. Each one's constructor stores it as the
// instance of its class and then calls its own InitializeManager:
//
//   static Ref<UnitManager> s_instance;
//   UnitManager::UnitManager() {
//     s_instance = this;
//     InitializeManager();
//   }
//
// A manager whose manifest is missing keeps none, and its questions find nothing.
#pragma once

#include <cstdint>

#include "engine/content/TemplateObject.h"

namespace qorv {

class LogSubSystem;

class CoreManifest : public Object {
  QORV_TYPE(CoreManifest, Object)
 public:
  // Takes the content of the authored asset; false for an asset of another kind.
  virtual bool InitFromAsset(TemplateObject* /*a_asset*/) { return false; }
};

class CoreManager : public Object {
  QORV_TYPE(CoreManager, Object)
 public:
  using CoreManifest = qorv::CoreManifest;
  static LogSubSystem& SubSys;

  virtual void InitializeManager() = 0;

  // Makes the manager unless there is one.
  template <class Manager>
  static Manager& Ensure() {
    if (!Manager::Instance()) New<Manager>();
    return *Manager::Instance();
  }

 protected:
  CoreManager() = default;

  // From the template asset of that id; for the id 0 from the text resource that is named after the manifest's class.
  // None when there is none or it cannot be read.
  template <class Manifest>
  static Ref<Manifest> LoadManifestJSON(int32_t a_tid) {
    return As<Manifest>(LoadManifest(Manifest::StaticType(), a_tid));
  }

 private:
  static Ref<CoreManifest> LoadManifest(const TypeInfo& a_class, int32_t a_tid);
};

}  // namespace qorv
