/*
 * Checks the conversion of objects to JSON or XML text and back. ToJson wraps a value in "Obj" and
 * tags objects with "$type", and FromJson uses that tag to find the class to create. Since the
 * text chooses the class, a large part of the tests is about names that must be refused; a refused
 * or damaged text gives an empty Value instead of an exception. The last test covers the type
 * names that a server sends, which JsonTypeAbstractorClient maps to registered types.
 */
#include "serialization/json/SerializerBridge.h"

#include <gmock/gmock.h>

#include "engine/content/TemplateObject.h"
#include "foundation/ids/GUID.h"
#include "foundation/types/Describe.h"
#include "platform/instances/Singleton.h"
#include "serialization/json/JsonTypeAbstractorClient.h"
#include "tests/serialization/formats/FormatTypes.h"

namespace qorv {
namespace {

constexpr const char* c_id = "0f8fad5b-d9cb-469f-a165-70867728950e";

// A data asset that is not a template, so it has no id.
class Settings : public DataAsset {
  QORV_TYPE(Settings, DataAsset)
 public:
  int m_limit = 3;
  Ref<Asset> m_icon;
};

// Has a reference of either kind: m_settings points to an asset without an id, m_icon to one that
// is written by its id.
class Shop : public Object {
  QORV_TYPE(Shop, Object)
 public:
  Ref<Settings> m_settings;
  Ref<Asset> m_icon;
};

class Service : public Component {
  QORV_TYPE(Service, Component)
};
class Manager : public Singleton<Manager> {
  QORV_TYPE(Manager, Singleton<Manager>)
};
// A singleton that does not derive from Singleton.
class Reachable : public Object, public ISingletonOnCreateInstance {
  QORV_TYPE(Reachable, Object)
 public:
  void OnCreateInstance() override {}
};

}  // namespace

QORV_DESCRIBE(Settings) {
  QORV_FIELDS(m_limit, m_icon);
}
// The order of the fields here is the order in which the expected texts list them.
QORV_DESCRIBE(Shop) {
  QORV_FIELDS(m_settings, m_icon);
}
QORV_DESCRIBE(Service) {}
QORV_DESCRIBE(Manager) {}
QORV_DESCRIBE(Reachable) {
  // QORV_TYPE names just Object as the base, so this line is what ties the interface to the type
  // description.
  type.Implements<ISingletonOnCreateInstance>();
}

namespace {

TEST(SerializerBridge, WritesObjectWithTypeTag) {
  const std::string text = SerializerBridge::ToJson(GUID(c_id));
  EXPECT_EQ(text, std::string(R"({"Obj":{"$type":"Platform.Utility.GUID, QVClient","m_ID":")") + c_id + R"("}})");
  EXPECT_EQ(*SerializerBridge::FromJson(text).Get<GUID>(), GUID(c_id));
  // A null id is valid and gives a null GUID, unlike the malformed id "x" further below.
  const std::string none = R"({"Obj":{"$type":"Platform.Utility.GUID, QVClient","m_ID":null}})";
  EXPECT_TRUE(GUID::IsNull(*SerializerBridge::FromJson(none).Get<GUID>()));

  EXPECT_EQ(SerializerBridge::ToJson(nullptr), R"({"Obj":null})");
  EXPECT_EQ(SerializerBridge::ToJson("x"), R"({"Obj":"x"})");
  EXPECT_EQ(SerializerBridge::FromJson(R"({"Obj":5.0})"), Value(5.0));
}

TEST(SerializerBridge, KeepsObjectsOfTemporaryValuesAlive) {
  const std::string text = R"({"Obj":{"$type":"LMEntry, Elsewhere","ap":"a"}})";
  // The Value returned by FromJson is gone at the end of this statement, so entry has to keep the
  // object alive by itself.
  const auto entry = SerializerBridge::FromJson(text).GetObject<LMEntry>();
  ASSERT_TRUE(entry);
  EXPECT_EQ(entry->ap, "a");
  // A const reference prolongs the life of a returned value but not of a document that it merely
  // points into. The member of a temporary Json therefore has to be returned by value.
  const Json& member = Json::Parse(text)["Obj"]["ap"];
  EXPECT_EQ(member, Json("a"));
}

TEST(SerializerBridge, CreatesOnlyDataClasses) {
  // The accepted case comes first: the name after the comma doesn't have to be that of the client.
  EXPECT_TRUE(SerializerBridge::FromJson(R"({"Obj":{"$type":"LMEntry, Elsewhere","ap":"a"}})").GetObject<LMEntry>());
  // Besides unknown and forbidden classes, the list has a malformed id, an unsuitable object
  // within an otherwise valid Shop, text that breaks off, and text without the "Obj" wrapper. One
  // bad member discards the entire result.
  for (const char* text : {
           R"({"Obj":{"$type":"Nobody, QVClient"}})",
           R"({"Obj":{"$type":"Service, QVClient"}})",
           R"({"Obj":{"$type":"Manager, QVClient"}})",
           R"({"Obj":{"$type":"Reachable, QVClient"}})",
           R"({"Obj":{"$type":"Any, Language"}})",
           R"({"Obj":{"$type":"SceneObject, QVClient"}})",
           R"({"Obj":{"$type":"Platform.Utility.GUID, QVClient","m_ID":"x"}})",
           R"({"Obj":{"$type":"Shop, QVClient","m_settings":{"$type":"Emblem, QVClient"}}})",
           R"({"Obj":)",
           "null",
           "",
       }) {
    EXPECT_TRUE(SerializerBridge::FromJson(text).IsNone()) << text;
  }
}

TEST(SerializerBridge, WritesAssetsByIdAndSettingsInFull) {
  TestAssets assets;
  Ref<Shop> shop = New<Shop>();
  shop->m_icon = assets.picture;
  shop->m_settings = New<Settings>();
  // Differs from the default of 3, so a limit that was not read would be noticed.
  shop->m_settings->m_limit = 9;
  shop->m_settings->m_icon = assets.picture;
  const std::string text = SerializerBridge::ToJson(shop);
  EXPECT_EQ(text, R"({"Obj":{"$type":"Shop, QVClient","m_settings":{"$type":"Settings, QVClient","m_limit":9,)"
                  R"("m_icon":"TID:1234567"},"m_icon":"TID:1234567"}})");
  const Value value = SerializerBridge::FromJson(text);
  // This is a plain pointer, so value stays in a variable for as long as read is used.
  const auto* read = value.GetObject<Shop>();
  ASSERT_TRUE(read);
  EXPECT_EQ(read->m_settings->m_limit, 9);
  EXPECT_EQ(read->m_settings->m_icon, assets.picture);
  EXPECT_EQ(read->m_icon, assets.picture);

  const auto readIcon = [](const char* a_reference) {
    return SerializerBridge::FromJson(std::string(R"({"Obj":{"$type":"Shop, QVClient","m_icon":)") + a_reference +
                                      "}}");
  };
  // "TID:0" stands for no asset and is accepted. An id without the prefix, as text or as a number,
  // makes the whole read fail.
  EXPECT_EQ(readIcon(R"("TID:0")").GetObject<Shop>()->m_icon, nullptr);
  EXPECT_TRUE(readIcon(R"("1234567")").IsNone());
  EXPECT_TRUE(readIcon("1234567").IsNone());
}

TEST(SerializerBridge, DetectsFormatOfText) {
  const std::string xml = SerializerBridge::ToXML(New<LMEntry>("a", ""), nullptr);
  EXPECT_TRUE(SerializerBridge::Load(xml).GetObject<LMEntry>());
  // After 119 spaces the XML begins at the 120th character and is still recognized; one more space
  // puts it out of reach.
  EXPECT_TRUE(SerializerBridge::Load(std::string(119, ' ') + xml).GetObject<LMEntry>());
  EXPECT_TRUE(SerializerBridge::Load(std::string(120, ' ') + xml).IsNone());
  const std::string json = SerializerBridge::ToJson(New<LMEntry>("a", ""), JsonLayout::Indented);
  EXPECT_TRUE(SerializerBridge::Load(json).GetObject<LMEntry>());
  EXPECT_TRUE(SerializerBridge::Load("\xEF\xBB\xBF" + json).IsNone());
  EXPECT_TRUE(SerializerBridge::Load("<Objects><Class></Objects>").IsNone());
  EXPECT_TRUE(SerializerBridge::Load("").IsNone());
}

TEST(JsonTypeAbstractorClient, FindsTypesByServerNames) {
  const auto bind = [](const char* a_name) { return JsonTypeAbstractorClient::BindToType("Server", a_name); };
  EXPECT_EQ(bind("LMEntry"), &TypeOf<LMEntry>());
  EXPECT_EQ(bind("ClientMeta.LMEntry"), &TypeOf<LMEntry>());
  EXPECT_EQ(bind("ClientMeta.Nobody"), nullptr);
  EXPECT_EQ(bind("List`1[[LMEntry, Server]]"), &TypeOf<std::vector<Ref<LMEntry>>>());
  // Arguments are decoded recursively, and the names after the commas (a, b, c) have no influence
  // on the result. The extra parentheses around the expected type keep the comma in std::map from
  // splitting the macro's argument.
  EXPECT_EQ(bind("Dictionary`2[[Int32, a],[List`1[[ClientMeta.LMEntry, b]], c]]"),
            (&TypeOf<std::map<int, std::vector<Ref<LMEntry>>>>()));
  // In turn: a count that differs from the number of arguments, an argument without an assembly, a
  // missing bracket, and a count that is not a number. Decoding returns such names unchanged, so
  // the lookup finds nothing.
  for (const char* damaged : {"List`2[[LMEntry, Server]]", "List`1[[LMEntry]]", "List`1[[LMEntry, a]", "List`x[[]]"}) {
    EXPECT_EQ(JsonTypeAbstractorClient::DecodeTypeName(damaged), damaged);
    EXPECT_EQ(bind(damaged), nullptr);
  }
  // Half a million characters that open 100000 levels and close none. The lookup has to give up
  // with null instead of exhausting the stack.
  std::string endless;
  for (int i = 0; i < 100000; ++i) endless += "A`1[[";
  EXPECT_EQ(bind(endless.c_str()), nullptr);
}

}  // namespace
}  // namespace qorv
