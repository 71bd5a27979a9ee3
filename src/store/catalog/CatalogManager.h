// Starts the store after the sign-in and keeps the catalog fresh.
#pragma once

#include "foundation/events/Event.h"
#include "platform/instances/Singleton.h"
#include "platform/ports/ServiceManagers.h"

namespace qorv {

class CatalogManager : public MonoSingleton<CatalogManager>, public ICatalogManager {
  QORV_TYPE(CatalogManager, MonoSingleton<CatalogManager>)
 public:
  bool DestroyGameObjectOnQuit() const override { return false; }

  Event<> OnLoaded;
  bool IsAvailable() const { return false; }
  bool IsLoading() const { return false; }
  bool IsStoreStarted() const { return m_isStoreStarted; }
  // After the sign-in, when the data managers are there: the balances begin to count.
  void StartStore() override;

 private:
  bool m_isStoreStarted = false;
};

}  // namespace qorv
