/*
 * Creates purchased products and records them in the ledger. Creator turns general parameters into
 * store parameters and fills in the ledger entry; CurrencyCreator uses that entry to add to or
 * subtract from a currency found by its own name.
 */
#include "store/purchases/Creator.h"

#include <stdexcept>

#include "foundation/ids/HashAlgorithms.h"
#include "foundation/types/Describe.h"
#include "simulation/economy/currency/Currency.h"
#include "store/shop/goods/LootBundle.h"

namespace qorv {

QORV_DESCRIBE(Creator) {
  type.Namespace("Store");
  QORV_FIELDS(ItemName, ItemDesc, ItemType, ReleasedVersion);
}
QORV_DESCRIBE(CurrencyCreator) {
  type.Namespace("Store");
}

bool Creator::CanCreateProduct(const std::string& a_product) {
  const auto* creator = Factory::ItemFactory().GetCreator<Creator>(a_product);
  // A product without a creator isn't blocked here.
  return !creator || creator->CanCreate();
}

Ref<Object> Creator::Create(const CreateParams& a_params) {
  // Parameters of another type give null, not an exception.
  const auto* params = dynamic_cast<const StoreCreateParams*>(&a_params);
  return params ? CreateProduct(*params) : nullptr;
}

Ref<PurchaseInfo> Creator::Info(int32_t a_quantity, const std::string& a_transRefNum, LedgerReason a_reason) const {
  const auto info = New<PurchaseInfo>(a_reason);
  info->itemType = ItemType;
  info->quantity = a_quantity;
  info->templateId = ID();
  info->transactionReferenceNumber = a_transRefNum;
  return info;
}

void Creator::OnBeforeSerialize() {
  // An item type without a name is replaced by one named after the class, with the same kind,
  // before it is saved.
  if (ItemType && ItemType->Name().empty()) ItemType = New<LedgerItemType>(Type().FullName(), ItemType->Kind());
}

CurrencyCreator::CurrencyCreator() {
  // The id and the item type are derived from the name, so they must be renewed when it is set.
  OnNameSet.Add(static_cast<Object*>(nullptr), [this] { OnAfterDeserialize(); });
}

void CurrencyCreator::OnAfterDeserialize() {
  m_id = HashAlgorithms::DJBHash(Name());
  ItemType = New<LedgerItemType>(Name(), PurchaseType::Resource);
}

Ref<Object> CurrencyCreator::CreateProduct(const StoreCreateParams& a_params) {
  Currency* currency = Exchange::GetCurrency(Name());
  if (!currency) throw std::invalid_argument("Unknown currency " + Name());
  const auto info = Info(a_params.Quantity, a_params.TransRefNum, a_params.Reason);
  info->gameDetails = a_params.GameDetail;
  currency->Add(a_params.Quantity, info.Get());
  // Returns the shared currency itself, with its balance already raised, not a new object.
  return currency;
}

void CurrencyCreator::Refund(int32_t a_quantity, const std::string& a_transRefNum, LedgerReason a_reason) {
  // Unlike CreateProduct, an unknown currency is ignored here.
  if (Currency* currency = Exchange::GetCurrency(Name())) {
    currency->Subtract(a_quantity, Info(a_quantity, a_transRefNum, a_reason).Get());
  }
}

}  // namespace qorv
