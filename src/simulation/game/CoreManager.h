// The base class of the data managers. There is one manager for each family of content (units, buildings, missions,
// ...). It is created at start-up, loads its manifest, and finds records by their template ids:
//
//   class UnitManager : public ManagerOf<UnitManager> { ... };
//   UnitManager::UnitManager() { InitializeManager(); }
//   void UnitManager::InitializeManager() { Manifest = LoadManifestJSON<UnitManifest>(UNIT_MANIFEST_TID); }
//
// CreateQorvGameManagers creates all managers in an early stage of the start-up, but after the first frame of the game
// scene. They exist until the program ends. If a manifest cannot be loaded, it stays null and the manager finds no
// records.
#pragma once

#include <cstdint>
#include <utility>

#include "engine/content/TemplateObject.h"

namespace qorv {

class LogSubSystem;

class CoreManifest : public Object {
  QORV_TYPE(CoreManifest, Object)
 public:
  // Copies the content of the authored asset. Returns false if the asset has another type.
  virtual bool InitFromAsset(TemplateObject* /*a_asset*/) { return false; }
};

class CoreManager : public Object {
  QORV_TYPE(CoreManager, Object)
 public:
  using CoreManifest = qorv::CoreManifest;
  static LogSubSystem& SubSys;

  virtual void InitializeManager() = 0;

  // Returns the manager. Creates it if it does not exist yet.
  template <class Manager>
  static Manager& Ensure() {
    if (!Manager::Instance()) New<Manager>();
    return *Manager::Instance();
  }

 protected:
  CoreManager() = default;

  // Loads the manifest from the template asset with that id, or for id 0 from the text resource that is named after the
  // manifest's class. Returns null if it does not exist or cannot be read.
  template <class Manifest>
  static Ref<Manifest> LoadManifestJSON(int32_t a_tid) {
    return As<Manifest>(LoadManifest(Manifest::StaticType(), a_tid));
  }

 private:
  static Ref<CoreManifest> LoadManifest(const TypeInfo& a_class, int32_t a_tid);
};

[[noreturn]] void ThrowMissingManager(const TypeInfo& a_class);

// Makes a manager a singleton. A new instance replaces the previous one.
template <class Manager>
class ManagerOf : public CoreManager {
 public:
  static Manager* Instance() { return static_cast<Manager*>(s_instance); }  // null until the managers are created
  static Manager& Get() {
    if (!s_instance) ThrowMissingManager(Manager::StaticType());
    return static_cast<Manager&>(*s_instance);
  }

 protected:
  ManagerOf() {
    AddReference();
    if (const CoreManager* before = std::exchange(s_instance, this)) before->DropReference();
  }

 private:
  static inline CoreManager* s_instance = nullptr;
};

}  // namespace qorv
