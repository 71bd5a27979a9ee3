#include "store/purchases/Factory.h"

#include "assets/ILoadAsset.h"
#include "engine/content/Content.h"
#include "foundation/json/JsonRecords.h"
#include "foundation/logging/Guarded.h"
#include "foundation/types/Describe.h"
#include "foundation/types/Types.h"
#include "store/purchases/Manager.h"

namespace qorv {

QORV_DESCRIBE(Factory) {
  type.Namespace("Store");
  QORV_FIELDS(m_creatorStore, m_creatorList);
  QORV_METHODS(OnAfterDeserialize);
}
QORV_DESCRIBE(Factory::ICreator) {
  type.In<Factory>();
  type.Property("Name", &Self::Name, &Self::SetName);
}

void Factory::ICreator::SetName(std::string a_name) {
  if (m_name == a_name) return;
  m_name = std::move(a_name);
  OnNameSet.Raise();
}

Factory& Factory::ItemFactory() {
  return Store::Manager::ItemFactory();
}

Ref<Factory> Factory::CreateFactory(std::string_view a_path) {
  const AssetPath path(AssetPath(a_path).HasExtension() ? std::string(a_path) : std::string(a_path) + ".asset");
  Ref<Factory> factory = s_assetLoader ? s_assetLoader->LoadAsset<Factory>(path) : nullptr;
  if (!factory) factory = Content::Load<Factory>(path.FileNameWithoutExtension());
  return factory ? factory : DataAsset::Create<Factory>();
}

void Factory::Add(Ref<ICreator> a_creator) {
  m_creatorMap[a_creator->Name()] = a_creator;
  m_creatorList.push_back(std::move(a_creator));
}

static Ref<Factory::ICreator> ReadCreator(const std::string& a_text) {
  const Json record = Json::Parse(a_text);
  const TypeInfo* type = Types::FindByFullName(record["Type"].AsText().value_or(""));
  if (!type || !type->Is(Factory::ICreator::StaticType())) {
    throw JsonError("Unknown purchase creator " + record["Type"].ToText());
  }
  const auto creator = As<Factory::ICreator>(JsonRecords::ReadObject(record["Object"], *type, {}));
  if (creator) creator->OnAfterDeserialize();
  return creator;
}

void Factory::OnAfterDeserialize() {
  for (const Ref<ICreator>& creator : std::exchange(m_creatorList, {})) {
    if (!creator) continue;
    creator->OnBeforeSerialize();  // necessary because the list is written by hand
    creator->OnAfterDeserialize();
    Add(creator);
  }
  for (const std::string& text : m_creatorStore) {
    if (text.empty()) continue;
    Guarded(this, "reading a creator", [&] {
      if (Ref<ICreator> creator = ReadCreator(text)) Add(std::move(creator));
    });
  }
}

static std::string WriteCreator(Factory::ICreator& a_creator) {
  a_creator.OnBeforeSerialize();
  return Json::Object({{"Type", a_creator.Type().FullName()}, {"Object", JsonRecords::WriteObject(a_creator, {})}})
      .ToText();
}

void Factory::OnBeforeSerialize() {
  m_creatorStore.clear();
  for (const Ref<ICreator>& creator : m_creatorList) m_creatorStore.push_back(WriteCreator(*creator));
}

std::string Factory::ToString() const {
  std::string text;
  for (const Ref<ICreator>& creator : m_creatorList) text += creator->ToString();
  return text;
}

}  // namespace qorv
