/*
 * Checks the lists and object holders that keep their content in stored text fields, and the
 * assets that are decoded from text files. The tests play the part of a content editor: they copy
 * or set the stored fields by name, and the holder decodes them when it is first asked for its
 * content. Which stored format wins when several are filled, and whether changes are written back,
 * depends on the class and on the global `playing` fact. Further tests cover adding, iterating and
 * type checks.
 */
#include <gmock/gmock.h>

#include "engine/device/Device.h"
#include "serialization/formats/SerializedAsset.h"
#include "serialization/formats/SerializedListBridge.h"
#include "serialization/formats/SerializedObject.h"
#include "serialization/formats/SerializerArray.h"
#include "serialization/formats/SerializerXML.h"
#include "tests/serialization/formats/FormatTypes.h"

namespace qorv {
namespace {

using testing::ThrowsMessage;

// Write and read a field as a content editor does.
void Store(Object& a_holder, const char* a_field, const Value& a_value) {
  // A failed assertion only leaves this helper, not the test that called it.
  ASSERT_TRUE(a_holder.Type().FindField(a_field)->Set(&a_holder, a_value));
}
Value Stored(const Object& a_holder, const char* a_field) {
  return a_holder.Type().FindField(a_field)->Get(&a_holder);
}

class AuthoredContent : public testing::Test {
 protected:
  // The fact is global, and one test sets it to true. Resetting it before each test keeps lists
  // writing their changes to the stored fields, whatever ran before.
  AuthoredContent() { Device::Facts().playing = false; }

  // Returns a list with one entry that has this text.
  template <class List>
  static Ref<List> Write(const char* a_ap) {
    Ref<List> list = New<List>(TypeOf<LMEntry>());
    list->Add(Value(New<LMEntry>(a_ap, "")));
    return list;
  }
  static std::string First(SerializedItems& a_list) { return a_list.At(0).GetObject<LMEntry>()->ap; }
};

TEST_F(AuthoredContent, SavesAndLoadsListsInEachFormat) {
  for (const auto format : {SerializerBridgeFormat::SERIALIZER_XML, SerializerBridgeFormat::SERIALIZER_ARRAY,
                            SerializerBridgeFormat::JSON}) {
    const auto list = Write<SerializedListBridge>("a");
    // Comes after the entry was added, so the existing content must be available in the new format
    // too.
    list->SetEmbeddedFormat(format);
    Ref<SerializedListBridge> loaded = New<SerializedListBridge>();
    // Copies all stored fields, whichever of them the format uses. The new list is made without an
    // item type and has to get it from these fields.
    for (const char* field : {"m_sListType", "m_sListData", "m_pListCache", "m_sJson"}) {
      Store(*loaded, field, Stored(*list, field));
    }
    EXPECT_EQ(First(*loaded), "a");
    EXPECT_EQ(loaded->GetListType(), &TypeOf<LMEntry>());
  }
}

TEST_F(AuthoredContent, PrefersOneOfSeveralStoredFormats) {
  // Lines come from the plain list and JSON from the bridge, since these are the fields that the
  // two classes fill by default.
  Value lines = Stored(*Write<SerializedList>("lines"), "m_pListCache");
  SerializerXML xml;
  xml.Save(Write<SerializedList>("xml"));
  const Ref<SerializedList> old = New<SerializedList>();
  Store(*old, "m_pListCache", lines);
  Store(*old, "m_sListData", xml.GetXML());
  // The plain list prefers lines to XML, whatever order the fields are set in.
  EXPECT_EQ(First(*old), "lines");
  const Ref<SerializedList> oldXml = New<SerializedList>();
  Store(*oldXml, "m_sListData", xml.GetXML());
  EXPECT_EQ(First(*oldXml), "xml");

  Value json = Stored(*Write<SerializedListBridge>("json"), "m_sJson");
  const Ref<SerializedListBridge> bridge = New<SerializedListBridge>();
  Store(*bridge, "m_sJson", json);
  Store(*bridge, "m_pListCache", lines);
  EXPECT_EQ(First(*bridge), "lines");
  xml.Save(Write<SerializedListBridge>("xml"));
  const Ref<SerializedListBridge> bridgeXml = New<SerializedListBridge>();
  Store(*bridgeXml, "m_sJson", json);
  Store(*bridgeXml, "m_pListCache", lines);
  Store(*bridgeXml, "m_sListData", xml.GetXML());
  // The bridge ranks them differently: XML wins over lines, and lines win over JSON.
  EXPECT_EQ(First(*bridgeXml), "xml");

  const Ref<SerializedObjectBridge<LMEntry>> object = New<SerializedObjectBridge<LMEntry>>();
  Store(*object, "m_sObjectData", SerializerBridge::ToXML(New<LMEntry>("xml", ""), nullptr));
  Store(*object, "m_sJsonData", SerializerBridge::ToJson(New<LMEntry>("json", "")));
  // For a single object it is the other way round: JSON wins over XML.
  EXPECT_EQ(object->Get()->ap, "json");
}

TEST_F(AuthoredContent, DoesNotSaveWhileGameIsRunning) {
  const auto list = Write<SerializedListBridge>("a");
  const Value before = Stored(*list, "m_sJson");
  Device::Facts().playing = true;
  // While the game runs, the change affects only the list in memory. The stored JSON must stay as
  // it was.
  list->Clear();
  EXPECT_EQ(list->Count(), 0U);
  EXPECT_EQ(Stored(*list, "m_sJson"), before);
  // Makes sure that there was stored content at all, because two empty texts would be equal as
  // well.
  EXPECT_NE(before, Value(""));
}

TEST_F(AuthoredContent, IgnoresDamagedJsonButRejectsDamagedLines) {
  const Ref<SerializedListBridge> list = New<SerializedListBridge>();
  Store(*list, "m_sJson", "{\"Obj\":[");
  EXPECT_EQ(list->Count(), 0U);
  const Ref<SerializedListBridge> lines = New<SerializedListBridge>();
  Store(*lines, "m_pListCache", std::vector<std::string>{"V9"});
  // Storing the unknown version succeeds; the error only comes when Count makes the list decode
  // its lines.
  EXPECT_THROW(lines->Count(), std::runtime_error);
}

TEST(SerializedList, AddsOnlyDerivedClasses) {
  SerializedList list(TypeOf<Sample>());
  // Adding by type refuses the item type itself and unrelated classes, and accepts only classes
  // derived from it.
  EXPECT_EQ(list.Add(TypeOf<Sample>()), nullptr);
  EXPECT_EQ(list.Add(TypeOf<LMEntry>()), nullptr);
  EXPECT_NE(list.Add(TypeOf<DerivedSample>()), nullptr);
  // AddRange does not check the item type and returns the index of the last item: with one item
  // present, two more end at index 2. An empty list gives -1.
  EXPECT_EQ(list.AddRange(std::vector<Value>{1, "x"}), 2);
  EXPECT_EQ(list.IndexOf("x"), 2);
  EXPECT_THROW(list.At(3), IndexOutOfRange);
  EXPECT_EQ(SerializedList().AddRange({}), -1);
}

TEST(SerializedList, IteratesInBothDirections) {
  SerializedList list;
  const Ref<LMEntry> a = New<LMEntry>("A", ""), b = New<LMEntry>("B", ""), c = New<LMEntry>("C", "");
  list.AddRange(std::vector<Value>{a, b, c});
  const auto walk = [](auto a_iterator) {
    std::string names;
    while (a_iterator.MoveNext()) names += a_iterator.Item()->ap;
    return names;
  };
  using Forward = SerializedList::Iterator<LMEntry>;
  using Reverse = SerializedList::ReverseIterator<LMEntry>;
  EXPECT_EQ(walk(list.GetIterator<LMEntry>()), "ABC");
  // Starts at index 1 and goes on in steps of 2, so index 3 is already past the end.
  EXPECT_EQ(walk(Forward(list, 1, 2)), "B");
  EXPECT_EQ(walk(list.GetReverseIterator<LMEntry>()), "CBA");
  // The start of a reverse iterator is counted from the end: 0 begins at C, and 1 begins at B.
  EXPECT_EQ(walk(Reverse(list, 0, 2)), "CA");
  EXPECT_EQ(walk(Reverse(list, 1, 1)), "BA");

  list.Insert(0, nullptr);
  list.Insert(1, Value(New<Sample>()));
  auto present = list.GetIterator<LMEntry>();
  EXPECT_TRUE(present.MoveNextNotNull());
  // The list is now null, Sample, A, B, C. The iterator passes over the null and also over the
  // object of another class, so it stops at index 2.
  EXPECT_EQ(present.Index(), 2);

  EXPECT_THAT([&] { Forward(list, 0, 0); },
              ThrowsMessage<std::invalid_argument>("Iterator incrementer has to be a positive, non-zero number."));
  EXPECT_THAT([&] { Reverse(list, 0, 0); },
              ThrowsMessage<std::invalid_argument>("Iterator decrementer has to be a positive, non-zero number."));
}

TEST(SerializedObject, RejectsObjectsOfOtherClasses) {
  SerializedObject<Sample> holder;
  EXPECT_EQ(holder.Get(), nullptr);
  EXPECT_THAT([&] { holder.SetObject(New<LMEntry>()); },
              ThrowsMessage<WrongType>("SetObject() called with the incorrect type of object."));
  holder.SetObject(New<DerivedSample>());
  EXPECT_NE(holder.Get(), nullptr);
  // Null passes the type check and empties the holder.
  holder.SetObject(nullptr);
  EXPECT_EQ(holder.Get(), nullptr);
}

TEST(SerializedObject, WritesHeldObjectAsJson) {
  SerializedObjectBridge<Sample> holder;
  // Only the stored text is set. Writing the holder must decode it first, so that the object
  // appears under m_pObject with its actual class.
  Store(holder, "m_sJsonData", SerializerBridge::ToJson(New<DerivedSample>()));
  const Json json = ToJson(holder, SerializerBridge::JsonSettings());
  EXPECT_EQ(json["m_pObject"]["$type"], Json("Test.Forms.Sample+DerivedSample, QVClient"));
  const auto read = FromJson<Ref<SerializedObjectBridge<Sample>>>(json, SerializerBridge::JsonSettings());
  EXPECT_NE(As<DerivedSample>(read->Get()), nullptr);
}

class EntryAsset : public SerializedAsset<LMEntry> {};

TEST(SerializedAsset, DecodesByFileExtension) {
  TestAssets assets;
  // "record.json" lacks the "Objects" wrapper and is read as a plain record, whose unknown field
  // is ignored. "TID:5" has valid text but no file extension that would choose a decoder.
  assets.texts = {{"list.XML", SerializerBridge::ToXML(New<LMEntry>("xml", ""), nullptr)},
                  {"list.json", R"({"Objects":{"_Type":"class LMEntry","ap":"json"}})"},
                  {"record.json", R"({"ap":"record","unknown":1})"},
                  {"other.xml", SerializerBridge::ToXML(New<Sample>(), nullptr)},
                  {"damaged.json", "{"},
                  {"TID:5", R"({"ap":"x"})"}};
  const auto load = [](const char* a_name) {
    EntryAsset asset;
    asset.SetAssetName(a_name);
    return asset.Load() ? asset.Get()->ap : "-";
  };
  EXPECT_EQ(load("list.XML"), "xml");
  EXPECT_EQ(load("list.json"), "json");
  EXPECT_EQ(load("record.json"), "record");
  // Wrong class, damaged text, no extension, missing text and empty name all make Load return
  // false instead of throwing.
  for (const char* name : {"other.xml", "damaged.json", "TID:5", "missing.xml", ""}) EXPECT_EQ(load(name), "-") << name;

  EntryAsset held;
  held.SetAsset(New<LMEntry>("held", ""));
  held.SetAssetName("TID:5");
  // Load succeeds because an object is already held, although the same name failed above.
  EXPECT_TRUE(held.Load());
  EXPECT_THROW(held.SetAsset(New<Sample>()), WrongType);
}

}  // namespace
}  // namespace qorv
