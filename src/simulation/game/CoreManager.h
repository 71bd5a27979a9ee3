// The base of the data managers: one for each family of content (units, buildings, missions, ...), made once at
// start-up, that loads its manifest and then answers questions by template id:
//
//   class UnitManager : public ManagerOf<UnitManager> { ... };
//   UnitManager::UnitManager() { InitializeManager(); }
//   void UnitManager::InitializeManager() { Manifest = LoadManifestJSON<UnitManifest>(UNIT_MANIFEST_TID); }
//
// CreateQorvGameManagers makes them.
//
// A manager whose manifest is missing keeps none, and its questions find nothing.
#pragma once

#include <cstdint>
#include <utility>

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

// The one instance of its class: the last one that was made.
template <class Manager>
class ManagerOf : public CoreManager {
 public:
  static Manager* Instance() { return static_cast<Manager*>(s_instance); }  // may be none

 protected:
  ManagerOf() {
    Hold();
    if (const CoreManager* before = std::exchange(s_instance, this)) before->Drop();
  }

 private:
  static inline CoreManager* s_instance = nullptr;
};

}  // namespace qorv
