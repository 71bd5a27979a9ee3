// Opens the store when the player's balances and the configuration are available. Starts the device's store, loads the
// catalog of the last run, starts to check for refunds, and then loads a new catalog. Until this is complete, the store
// is closed and nothing can be bought.
#pragma once

#include "platform/instances/Singleton.h"

namespace qorv {

class Factory;

namespace Store {

class Manager final : public MonoSingleton<Manager> {
  QORV_TYPE(Manager, MonoSingleton<Manager>)
 public:
  Manager();
  ~Manager() override;

  static bool IsOpen() { return HasInstance() && Instance()->m_open; }
  static Factory& ItemFactory();  // contains the creators of all products
  static void OpenStore();        // if the store is already open, only updates the catalog

  bool DestroyGameObjectOnQuit() const override { return true; }
  void OnPaused(bool a_paused) override;
  void OnQuit() override;

 private:
  Routine OpenCR();

  Ref<Factory> m_itemFactory;
  bool m_open = false;
};

}  // namespace Store
}  // namespace qorv
