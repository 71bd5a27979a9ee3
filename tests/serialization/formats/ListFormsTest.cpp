/*
 * Checks the three list formats, runs of lines, XML and JSON, through their common Serializer
 * interface and then one by one. The shared tests run once per format: they save an object, keep
 * the written text in the fixture, sometimes change it, and load it with a new reader. Further
 * tests feed handwritten documents to a single format to pin down its exact output, its error
 * messages and how it treats damaged input. The last ones cover the field lists and type names,
 * and saving to files by format name.
 */
#include <fmt/format.h>
#include <gmock/gmock.h>

#include <memory>

#include "foundation/files/Folders.h"
#include "foundation/types/Describe.h"
#include "serialization/formats/PropertyList.h"
#include "serialization/formats/SerializedTypes.h"
#include "serialization/formats/SerializerArray.h"
#include "serialization/formats/SerializerError.h"
#include "serialization/formats/SerializerJSON.h"
#include "serialization/formats/SerializerXML.h"
#include "tests/serialization/formats/FormatTypes.h"

namespace qorv {
namespace {

class AnyListHolder : public Object {
  QORV_TYPE(AnyListHolder, Object)
 public:
  // The declared type is abstract and the field starts as null, so a reader cannot create a list
  // for it.
  Ref<SerializedItems> list;
};

}  // namespace

QORV_DESCRIBE(AnyListHolder) {
  type.Add("list", &Self::list).With(New<PropertyFlagsAttribute>());
}

namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::ThrowsMessage;
using Lines = SerializerArray::Lines;

Ref<LMList> MakeList() {
  Ref<LMList> list = New<LMList>();
  list->items = {New<LMEntry>("P", "N")};
  return list;
}

// With the default type Object, the class name in the lines decides what is created. Tests of
// plain values and lists pass the type they expect.
Value ReadLines(const Lines& a_lines, const TypeInfo& a_type = TypeOf<Object>()) {
  return SerializerArray::Instantiate(nullptr, a_type, nullptr, a_lines);
}

// Each run begins with its length in lines, and that line counts too. The entry takes 12 lines,
// the list around it 3 + 12 = 15, and the outer object 5 + 15 = 20. Fields are written in order of
// their names, so ap comes before nm although it is registered after it.
TEST(SerializerArray, WritesListAsRunsOfLines) {
  Lines lines;
  SerializerArray::Save(MakeList(), lines);
  EXPECT_THAT(lines, ElementsAre("V1", "20", "201", "class LMList", "1", "items", "15", "207", "1", "12", "201",
                                 "class LMEntry", "2", "ap", "3", "203", "P", "nm", "3", "203", "N"));
}

TEST(ListFormFiles, SaveAndLoadXMLAndJSON) {
  const std::string file = Folders::Files() + "/list";
  SerializerXML xml, readXML;
  xml.Save(MakeList());
  xml.SaveXML(file);
  readXML.LoadXML(file);
  EXPECT_EQ(readXML.Load().GetObject<LMList>()->items[0]->nm, "N");

  SerializerJSON json, readJSON;
  json.Save(MakeList());
  json.SaveJSON(file);
  readJSON.LoadJSON(file);
  // Comparing the whole text shows that the file gives back the same document, not just one
  // matching field.
  EXPECT_EQ(readJSON.GetJSON(), json.GetJSON());
  const Json object = SerializerJSON::SaveJObject(MakeList());
  EXPECT_EQ(SerializerJSON::LoadJObject(object).GetObject<LMList>()->items[0]->ap, "P");
}

// Tests that run for all three list formats.
class ListForms : public testing::TestWithParam<std::unique_ptr<Serializer> (*)()> {
 protected:
  // Uses a new reader each time, so nothing can be carried over from the writer or from an earlier
  // load.
  Value Load(const std::string& a_text) {
    const std::unique_ptr<Serializer> reader = GetParam()();
    reader->SetData(a_text);
    return reader->Load();
  }
  void Save(const Value& a_object) {
    const std::unique_ptr<Serializer> writer = GetParam()();
    writer->Save(a_object);
    text = writer->GetData();
  }
  // Leaves the written text in the fixture, where a test can search it or change it and load it
  // again.
  Value SaveAndLoad(const Value& a_object) {
    Save(a_object);
    return Load(text);
  }

  // Installed as the asset port as long as the fixture lives. Each test gets a new one, so `asked`
  // holds only the ids that this test requested.
  TestAssets assets;
  std::string text;
};
// Must keep the order of the values in the instantiation below, because the test name is picked by
// index.
constexpr const char* c_formNames[] = {"Lines", "XML", "JSON"};
template <class T>
std::unique_ptr<Serializer> Make() {
  return std::make_unique<T>();
}
INSTANTIATE_TEST_SUITE_P(All, ListForms,
                         testing::Values(&Make<SerializerArray>, &Make<SerializerXML>, &Make<SerializerJSON>),
                         [](const auto& a_info) { return c_formNames[a_info.index]; });

TEST_P(ListForms, ReadWhatTheyWrote) {
  Ref<Sample> sample = New<Sample>();
  sample->number = -3;
  // Has markup characters, quotes and a letter outside ASCII, which a format must escape or encode
  // to get the same text back.
  sample->text = "a <b> \"c\" ü";
  sample->share = 0.25F;
  sample->place = {1, 2};
  sample->cost.amount = 9;
  sample->numbers = {4, 5, 6};
  // The null in the middle is not kept: three items are written and two are read, in the same
  // order.
  sample->objects = {New<LMEntry>("a", "b"), nullptr, New<Sample>()};
  sample->inner = New<DerivedSample>();
  sample->asset = assets.picture;
  // Differs from the default 5. The field is not saved, so the object that is read must still have
  // 5.
  sample->left = 6;

  const Value value = SaveAndLoad(sample);
  const auto* read = value.GetObject<Sample>();
  ASSERT_TRUE(read);
  EXPECT_EQ(read->number, -3);
  EXPECT_EQ(read->text, sample->text);
  EXPECT_EQ(read->share, 0.25F);
  EXPECT_EQ(read->place, Vector2(1, 2));
  EXPECT_EQ(read->cost.amount, 9);
  EXPECT_THAT(read->numbers, ElementsAre(4, 5, 6));
  ASSERT_EQ(read->objects.size(), 2U);
  EXPECT_EQ(As<LMEntry>(read->objects[0])->ap, "a");
  EXPECT_EQ(As<DerivedSample>(read->inner)->Extra, 1);
  EXPECT_EQ(read->asset, assets.picture);
  // The asset is stored as its template id and is requested exactly once during the load.
  EXPECT_THAT(assets.asked, ElementsAre(1234567));
  EXPECT_THAT(text, HasSubstr("TID:1234567"));
  EXPECT_EQ(read->left, 5);
  // The load hooks run on the new object and the save hooks on the source. `calls` itself is not a
  // registered field, so the source's calls do not show up in the copy.
  EXPECT_EQ(read->calls, "preload postload ");
  EXPECT_EQ(sample->calls, "presave postsave ");
}

TEST_P(ListForms, LimitNestingDepth) {
  const Ref<Sample> itself = New<Sample>();
  // An object that contains itself has no end when written field by field, so only the depth limit
  // can stop the save.
  itself->inner = itself;
  EXPECT_THROW(Save(itself), SerializerError);
  // Breaks the cycle, so that the object no longer holds a reference to itself.
  itself->inner = nullptr;

  // Find the greatest depth that the format can write. All these documents must be readable.
  Ref<Sample> deep;
  size_t written = 0;
  try {
    for (size_t depth = 1; depth < 1000; ++depth) {
      const Ref<Sample> outer = New<Sample>();
      outer->inner = deep;
      deep = outer;
      // Smaller depths only build up the chain. Saving begins at depth 120, which every format
      // must be able to write.
      if (depth < 120) continue;
      Save(deep);
      // Set only after Save returned, so when the limit throws, this still holds the last depth
      // that worked.
      written = depth;
      EXPECT_TRUE(Load(text).GetObject<Sample>());
    }
  } catch (const SerializerError&) {
  }
  // More than 120 means that at least the depths 120 and 121 were written. The upper bound shows
  // that the loop ended because of the limit and not because it reached 1000.
  EXPECT_GT(written, 120U);
  EXPECT_LT(written, 300U);
}

TEST_P(ListForms, ReadMissingValuesAsNull) {
  Ref<Sample> sample = New<Sample>();
  // The default is "made", so a reader that skipped the empty text would leave "made" here.
  sample->text = "";
  sample->asset = New<Emblem>();  // has no template id
  const Value value = SaveAndLoad(sample);
  EXPECT_EQ(value.GetObject<Sample>()->text, "");
  EXPECT_EQ(value.GetObject<Sample>()->inner, nullptr);
  EXPECT_EQ(value.GetObject<Sample>()->asset, nullptr);
}

TEST_P(ListForms, ReadInvalidOptionalValueAsEmpty) {
  Ref<Sample> sample = New<Sample>();
  sample->share = 0.25F;
  Save(sample);
  // Spoils the value in the written text. An optional field then reads as empty, while a plain
  // number field with bad text makes the load throw.
  text.replace(text.find("0.25"), 4, "much");
  EXPECT_EQ(Load(text).GetObject<Sample>()->share, std::nullopt);
}

TEST_P(ListForms, IgnoreUnknownFieldsAndClasses) {
  SaveAndLoad(MakeList());
  // Replaces each occurrence and continues behind the inserted text, so the loop ends even if the
  // new name contains the old one. The fixture's text stays unchanged for the next call.
  const auto loadRenamed = [&](const std::string& a_from, const std::string& a_to) {
    std::string changed = text;
    for (size_t at = 0; (at = changed.find(a_from, at)) != changed.npos; at += a_to.size()) {
      changed.replace(at, a_from.size(), a_to);
    }
    return Load(changed);
  };
  // The field "old" does not exist, so its value is dropped and ap keeps its default, the empty
  // text. The field nm after it must still be read.
  const Value renamed = loadRenamed("ap", "old");
  EXPECT_EQ(renamed.GetObject<LMList>()->items[0]->ap, "");
  EXPECT_EQ(renamed.GetObject<LMList>()->items[0]->nm, "N");
  // The JSON format adds null for an item that cannot be created.
  const size_t kept = text.starts_with('{') ? 1 : 0;
  EXPECT_EQ(loadRenamed("LMEntry", "Gone").GetObject<LMList>()->items.size(), kept);
}

TEST_P(ListForms, FindOrAddComponentsOnOwner) {
  const Ref<SceneObject> owner = SceneObject::NewTemplate("owner");
  const Ref<SceneObject> child = SceneObject::NewTemplate("child");
  child->SetParent(owner.Get(), Keep::Local);
  // The target is looked up by name, and the lookup must find inactive objects too.
  child->SetActive(false);
  if (dynamic_cast<SerializerArray*>(GetParam()().get())) {  // this format would write a reference to the component
    // The first line names the type to load, and the lines of the form follow. The run has 12
    // lines: 4 for its length, kind, class name and field count, and 4 for each of the two fields.
    // The target is stored only as the name "child".
    text = "class Mover\nV1\n12\n201\nclass Mover\n2\nspeed\n3\n203\n5\ntarget\n3\n205\nchild\n";
  } else {
    Ref<SceneObject> source = SceneObject::NewTemplate("source");
    Mover* mover = source->Add<Mover>();
    mover->speed = 5;
    mover->target = child;
    Save(mover);
  }
  const std::unique_ptr<Serializer> reader = GetParam()();
  reader->SetData(text);
  EXPECT_THROW(reader->Load(), SerializerError);  // there is no scene object to add the component to
  reader->SetGameObject(owner.Get());
  const Value first = reader->Load();
  EXPECT_EQ(first.GetObject<Mover>(), owner->Get<Mover>());
  EXPECT_EQ(owner->Get<Mover>()->speed, 5);
  EXPECT_EQ(owner->Get<Mover>()->target, child);
  // The second load finds the component that the first one added and fills it again. That is why
  // the owner still has a single component at the end.
  EXPECT_EQ(reader->Load(), first);
  EXPECT_EQ(owner->Components().size(), 1U);
}

TEST(SerializerXML, WritesListItemsAsSiblings) {
  SerializerXML xml;
  xml.Save(MakeList());
  EXPECT_EQ(xml.GetXML(), R"(<Objects>
  <Class Name="class LMList">
    <items>
      <Class Name="class LMEntry">
        <ap>P</ap>
        <nm>N</nm>
      </Class>
    </items>
  </Class>
</Objects>
)");
}

TEST(SerializerXML, IgnoresEntities) {
  SerializerXML xml;
  // Declares one entity that points to a file and one with inline text. Neither may be expanded:
  // the references must come back as the plain characters that were written.
  xml.ParseXML(R"(<!DOCTYPE Objects [<!ENTITY e SYSTEM "file:///etc/passwd"><!ENTITY a "aaaa">]>)"
               R"(<Objects><Class Name="class LMEntry"><ap>&e;</ap><nm>&a;</nm></Class></Objects>)");
  const Value entry = xml.Load();
  EXPECT_EQ(entry.GetObject<LMEntry>()->ap, "&e;");
  EXPECT_EQ(entry.GetObject<LMEntry>()->nm, "&a;");
}

TEST(SerializerJSON, WritesClassNamesAndTexts) {
  SerializerJSON json;
  json.Save(MakeList());
  // Parsing the output and writing it again makes the comparison independent of the layout that
  // GetJSON uses.
  EXPECT_EQ(Json::Parse(json.GetJSON()).ToText(),
            R"({"Objects":{"_Type":"class LMList","items":[{"_Type":"class LMEntry","ap":"P","nm":"N"}]}})");
  // A structure given as a mere text is skipped without an error, and the fields after it are
  // still read.
  json.ParseJSON(R"({"Objects":{"_Type":"class Test.Forms::Sample","cost":"Cost","number":8}})");
  EXPECT_EQ(json.Load().GetObject<Sample>()->number, 8);
  // "_Type" need not come first: the number before it is read as well. List items are converted
  // one by one, so the text "1" and the number 2 both become integers.
  json.ParseJSON(R"({"Objects":{"number":5,"_Type":"class Test.Forms::Sample","numbers":["1",2]}})");
  const Value sample = json.Load();
  EXPECT_EQ(sample.GetObject<Sample>()->number, 5);
  EXPECT_THAT(sample.GetObject<Sample>()->numbers, ElementsAre(1, 2));
}

TEST(SerializerJSON, NamesInvalidFieldInError) {
  // An explicit null for an object field is an error here, unlike a field that is left out. The
  // first message also shows the full path of the field, with its class name.
  const std::pair<const char*, const char*> cases[] = {
      {R"("inner":null)", "Error loading field class Test.Forms::Sample::inner: "},
      {R"("numbers":5)", "Expected ArrayList type for type:List"},
      {R"("number":[5])", "Expected Value type for type:Int32"},
      {R"("number":"x")", "Not a number"},
      {R"("inner":{"_Type":"class LMEntry"})", "cannot be converted"},
  };
  for (const auto& [field, message] : cases) {
    SerializerJSON json;
    // Doubled braces stand for single ones in the format string, and the lone pair near the end
    // takes the field.
    json.ParseJSON(fmt::format(R"({{"Objects":{{"_Type":"class Test.Forms::Sample",{}}}}})", field));
    EXPECT_THAT([&] { json.Load(); }, ThrowsMessage<SerializerError>(HasSubstr(message)));
  }
}

TEST(SerializerArray, SkipsDamagedRuns) {
  // The first four documents break off at different points: before any run, after the length,
  // before the class name and before the value. Each of them reads as no value instead of
  // throwing.
  EXPECT_TRUE(ReadLines({"V1"}).IsNone());
  EXPECT_TRUE(ReadLines({"V1", "1"}).IsNone());
  EXPECT_TRUE(ReadLines({"V1", "2", "201"}).IsNone());
  EXPECT_TRUE(ReadLines({"V1", "2", "203"}, TypeOf<std::string>()).IsNone());
  // The kind of a run may also be given as a word instead of a number.
  EXPECT_EQ(ReadLines({"V1", "3", "String", "x"}, TypeOf<std::string>()), Value("x"));
  // If a run claims to be longer than the text, it ends with the text.
  EXPECT_EQ(ReadLines({"V1", "2147483647", "203", "x"}, TypeOf<std::string>()), Value("x"));
}

TEST(SerializerArray, ReadsReferencesWithAndWithoutPrefix) {
  TestAssets assets;
  // An id of 0 and a text without a number both mean no asset, and the asset port is not even
  // asked. The prefix "TID:" may be missing, as the last case shows.
  EXPECT_TRUE(ReadLines({"V1", "3", "204", "TID:0"}, TypeOf<Asset>()).IsNone());
  EXPECT_TRUE(ReadLines({"V1", "3", "204", "x"}, TypeOf<Asset>()).IsNone());
  EXPECT_TRUE(assets.asked.empty());
  EXPECT_EQ(ReadLines({"V1", "3", "204", "1234567"}, TypeOf<Asset>()), Value(assets.picture));
}

TEST(SerializerArray, RejectsInvalidLines) {
  // The version error names the line after the version, index 1, and its content "1". Counts that
  // are no number, negative or far larger than the remaining lines are rejected with the value in
  // the message.
  const std::pair<Lines, const char*> cases[] = {
      {{"V2", "1"}, "SerializedArray cache version V2 not recognized. thrown @ line 1 = 1"},
      {{"V1", "3", "202", ""}, "SerializedArray CacheType of 202 202 not recognized."},
      {{"V1", "4", "207", "x"}, "Unexpected List count value x"},
      {{"V1", "4", "206", "-1"}, "Unexpected Array count value -1"},
      {{"V1", "4", "207", "2000000000"}, "Unexpected List count value 2000000000"},
      {{"V1", "5", "201", "class LMEntry", "9999"}, "Unexpected Class count value 9999"},
  };
  for (const auto& [lines, message] : cases) {
    const auto read = [&lines = lines] { ReadLines(lines, TypeOf<std::vector<Value>>()); };
    EXPECT_THAT(read, ThrowsMessage<SerializerError>(HasSubstr(message)));
  }
  Lines deep{"V1"};
  // Nests 100000 lists with matching lengths, from 300000 lines for the outermost run down to 3
  // for the innermost. The reader must give up with an error instead of recursing through all
  // levels.
  for (int i = 100000; i > 0; --i) deep.insert(deep.end(), {std::to_string(3 * i), "207", "1"});
  EXPECT_THROW(ReadLines(deep, TypeOf<std::vector<Value>>()), SerializerError);

  SerializerArray form;
  form.Save(New<LMEntry>("two\nlines", ""));
  // Saving into lines works, but a text with a line break would be split into two lines when the
  // joined data is read again. So GetData refuses it.
  EXPECT_THROW(form.GetData(), SerializerError);
}

TEST(SerializerArray, ThrowsForListOfAbstractClass) {
  const Lines lines{"V1", "11", "201", "class AnyListHolder", "1", "list", "6", "207", "1", "3", "203", "x"};
  EXPECT_THROW(ReadLines(lines), SerializerError);
}

TEST(SerializerArray, ConvertsItemsToTypeOfExistingList) {
  // The list in `amounts` already exists and was made for int, so the text "5" is converted to the
  // number 5 instead of being kept as text.
  const Value read =
      ReadLines({"V1", "11", "201", "class Test.Forms::Sample", "1", "amounts", "6", "207", "1", "3", "203", "5"});
  EXPECT_EQ(read.GetObject<Sample>()->amounts.At(0), Value(5));
}

TEST(PropertyList, ListsMarkedFieldsByName) {
  const PropertyList& list = PropertyList::GetOrCreate(TypeOf<DerivedSample>());
  std::vector<std::string> names;
  for (const FieldInfo* field : list.Fields()) names.push_back(field->Name());
  // Upper case sorts before lower case, which puts Extra first. `left` is missing because of
  // PF_NONE, and `number` appears once although base and derived class both have it: the derived
  // field wins.
  EXPECT_THAT(names, ElementsAre("Extra", "amounts", "asset", "cost", "inner", "number", "numbers", "objects", "place",
                                 "share", "text"));
  EXPECT_EQ(&list.GetFieldInfo("number")->Declaring(), &TypeOf<DerivedSample>());
}

TEST(SerializedTypes, ConvertsTypesToNamesAndBack) {
  EXPECT_EQ(SerializedTypes::GetSerializedName(TypeOf<Sample>()), "class Test.Forms::Sample");
  // Only classes get the prefix "class "; structures and basic types go without it. The prefix is
  // needed on the way back too: "LMList" alone finds no type.
  EXPECT_EQ(SerializedTypes::GetSerializedName(TypeOf<Cost>()), "Cost");
  EXPECT_EQ(SerializedTypes::GetSerializedName(TypeOf<DerivedSample>()), "class Test.Forms::Sample::DerivedSample");
  EXPECT_EQ(SerializedTypes::GetSerializedName(TypeOf<int>()), "int");
  EXPECT_EQ(SerializedTypes::GetSerializedName(TypeOf<Vector2>()), "Vector2");
  EXPECT_EQ(SerializedTypes::GetTypeFromName("std::string"), &TypeOf<std::string>());
  EXPECT_EQ(SerializedTypes::GetTypeFromName("class LMList"), &TypeOf<LMList>());
  EXPECT_EQ(SerializedTypes::GetTypeFromName("LMList"), nullptr);
}

TEST(Serializer, SavesAndLoadsFilesByFormatName) {
  EXPECT_TRUE(Serializer::SaveFile("list", MakeList(), "sar"));
  EXPECT_EQ(Serializer::LoadFile("list", "sar").GetObject<LMList>()->items[0]->nm, "N");
  EXPECT_EQ(Serializer::Save(MakeList(), "JSON"), std::nullopt);
  EXPECT_TRUE(Serializer::LoadFile("missing", "XML").IsNone());
  // A name that leads out of the files folder is refused with false. A missing file reads as no
  // value, so neither case throws.
  EXPECT_FALSE(Serializer::SaveFile("../list", MakeList(), "XML"));
}

}  // namespace
}  // namespace qorv
