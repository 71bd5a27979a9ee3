#include "store/purchases/Manager.h"

#include <stdexcept>

#include "foundation/types/Describe.h"
#include "net/ClientConfig.h"
#include "services/login/LoginIDs.h"
#include "simulation/economy/currency/Currency.h"
#include "store/catalog/Catalog.h"
#include "store/purchases/Factory.h"
#include "store/purchases/NativeStore.h"
#include "store/purchases/Purchasing.h"

namespace qorv::Store {

QORV_DESCRIBE(Manager) {
  type.Namespace("Store");
}

Manager::Manager() = default;
Manager::~Manager() = default;

Factory& Manager::ItemFactory() {
  Ref<Factory>& factory = Instance()->m_itemFactory;
  if (!factory) factory = Factory::CreateFactory("ItemFactory");
  return *factory;
}

void Manager::OpenStore() {
  if (!Exchange::IsInitialized()) throw std::logic_error("Accounting.Exchange must be initialized first");
  Instance()->Start(Instance()->OpenCR());
}

Routine Manager::OpenCR() {
  if (!m_open) {
    co_await While([] { return !ClientConfig::Get().IsInitialized(); });
    co_await Run(NativeStore::Start());
    co_await Run(Catalog::Start());
    Purchasing::Start();
  }
  Catalog::Get().UpdateFromServer(LoginIDs::CID(), nullptr);
  co_await While([] { return !Catalog::Get().IsCatalogLoaded(); });
  m_open = true;
}

void Manager::OnPaused(bool a_paused) {
  a_paused ? NativeStore::OnPause() : NativeStore::OnResume();
}

void Manager::OnQuit() {
  Catalog::Stop();
  NativeStore::Stop();
  Purchasing::Stop();
  MonoSingleton::OnQuit();
}

}  // namespace qorv::Store
