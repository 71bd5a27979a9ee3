#include "foundation/json/JsonContract.h"

#include <memory>
#include <mutex>
#include <shared_mutex>

#include "foundation/json/JsonMarks.h"
#include "foundation/json/JsonMayBeUnknown.h"

namespace qorv {
namespace {

const JsonConverter* ConverterOf(const TypeInfo& a_type) {
  return a_type.IsClass() ? a_type.FindMark<JsonConverter>() : FindMarkIn<JsonConverter>(a_type.OwnMarks());
}

void CollectHooks(const TypeInfo& a_type, JsonContract& a_contract) {
  if (a_type.Base()) CollectHooks(*a_type.Base(), a_contract);
  for (const MethodInfo& method : a_type.Methods()) {
    if (method.FindMark<JsonBeforeWrite>()) a_contract.beforeWrite.push_back(&method);
    if (method.FindMark<JsonAfterRead>()) a_contract.afterRead.push_back(&method);
  }
}

std::unique_ptr<JsonContract> Make(const TypeInfo& a_type) {
  auto contract = std::make_unique<JsonContract>();
  contract->converter = ConverterOf(a_type);
  contract->mayBeUnknown = a_type.IsClass() && a_type.FindMark<JsonMayBeUnknown>();
  if (a_type.Kind() != TypeKind::Class && a_type.Kind() != TypeKind::Structure) return contract;

  contract->isObjectForm = a_type.FindMark<JsonOptIn>() != nullptr;
  for (const FieldInfo* field : a_type.AllFields()) {
    const bool isPublic = !field->IsPrivate() && !contract->isObjectForm;
    if (field->JsonIgnored() || !(field->IsJsonMember() || isPublic)) continue;
    const JsonContract::Entry entry{field, field->FindMark<JsonConverter>()};
    if (field->IsJsonWritten()) contract->written.push_back(entry);
    contract->read.emplace(field->JsonName(), entry);
    for (const std::string& name : field->AlsoRead()) contract->read.emplace(name, entry);
  }
  if (a_type.IsClass()) CollectHooks(a_type, *contract);
  return contract;
}

}  // namespace

const JsonContract& JsonContract::Of(const TypeInfo& a_type) {
  static std::shared_mutex mutex;
  // Never destroyed: other threads may still write JSON while the process exits.
  using Contracts = std::unordered_map<const TypeInfo*, std::unique_ptr<JsonContract>>;
  static Contracts& contracts = *new Contracts;
  {
    std::shared_lock guard(mutex);
    if (const auto found = contracts.find(&a_type); found != contracts.end()) return *found->second;
  }
  std::unique_ptr<JsonContract> contract = Make(a_type);
  std::lock_guard guard(mutex);
  return *contracts.try_emplace(&a_type, std::move(contract)).first->second;
}

}  // namespace qorv
