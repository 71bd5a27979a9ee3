// Opens the store engine, once the balances and the configuration are there: the device's store, the catalog of the
// last run, purchases, then a fresh catalog. Until all of it is done the store counts as closed, and nothing can be
// bought.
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
  static Factory& ItemFactory();  // who makes the goods
  static void OpenStore();        // or refreshes the catalog of an open one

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
