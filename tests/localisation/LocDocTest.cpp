#include <gtest/gtest.h>

#include "driver/TestClock.h"
#include "foundation/files/Files.h"
#include "foundation/files/Folders.h"
#include "tools/texts/LocDoc.h"
#include "tools/texts/SectionList.h"
#include "tools/texts/TextReference.h"

namespace qorv {
namespace {

TEST(LocDocTest, DetectsManuallyChangedText) {
  TestClock clock;
  clock.SetUtc(DateTime(2017, 1, 2, 13, 45, 0, DateTimeKind::Utc));
  LocDoc doc;
  doc.AddDefaultFields();
  doc.SetText("Global", "Title", "Hello");
  doc.SetText("Main menu", "Long", "two\nlines");
  doc.Attributes.SetValue("Speaker", "Ann\\nBob");
  std::string text = doc.Save();
  const std::string line = "[Title" + std::string(25, ' ') + "|  223289465|01/02/2017 13:45:00] Hello";
  ASSERT_NE(text.find(line), text.npos) << text;
  text.replace(text.find("] Hello"), 7, "] Hallo");
  const Ref<LocDoc> read = LocDoc::Load(text);
  ASSERT_TRUE(read);
  EXPECT_TRUE(read->GetEntry("Global", "Title")->IsOutOfDate());
  EXPECT_FALSE(read->GetEntry("Main menu", "Long")->IsOutOfDate());
  EXPECT_EQ(read->Attributes.TryGetValue("Speaker"), "Ann\nBob");
  EXPECT_EQ(read->Save(), text);
  EXPECT_EQ(read->GetWordCount(), 3);
  read->Reload(&doc);
  EXPECT_TRUE(read->IsDirty);
  EXPECT_EQ(read->Save(), doc.Save());
  read->Reload(&doc);
  EXPECT_FALSE(read->IsDirty);
  EXPECT_THROW(LocDoc::Load("v4: x"), LocDocException);
  EXPECT_THROW(LocDoc::Load(""), LocDocException);
}

TEST(LocDocTest, FindsFilesThatReferToText) {
  const std::string root = Folders::Files() + "/Assets";
  Files::MakeFolders(root);
  Files::Replace(root + "/a.xml",
                 "<r><m_localizationSection>X</m_localizationSection><Class Name=\"class LocalizationText\">"
                 "<m_localizationKey>Title</m_localizationKey><m_localizationSection>Global</m_localizationSection>"
                 "</Class></r>");
  Files::Replace(root + "/b.asset", "%YAML 1.1\n  m_localizationSection: Global\n  m_localizationKey: Title\n");
  TextReference::Map found;
  TextReference::SearchFilesForReferences(root, {root + "/a.xml", root + "/b.asset"}, found);
  ASSERT_EQ(found.size(), 1u);
  EXPECT_EQ(found["Global/Title"].References, (std::vector<std::string>{"Assets/a.xml", "Assets/b.asset"}));
}

TEST(LocDocTest, ScansDeeplyNestedFiles) {
  const std::string file = Folders::Files() + "/deep.xml";
  std::string text;
  for (int i = 0; i < 200'000; ++i) text += "<a>";
  Files::Replace(file, text);
  TextReference::Map found;
  TextReference::ScanXMLFile(file, "deep.xml", found);
  EXPECT_TRUE(found.empty());
}

TEST(LocDocTest, SortsSectionsIgnoringCase) {
  LocDoc doc;
  for (const char* name : {"B", "a", "C"}) doc.SetText(name, "Key", "Text");
  SectionList list(doc.Sections);
  EXPECT_EQ(list.DisplayedOptions, (std::vector<std::string>{"<All>", "a", "B", "C"}));
  EXPECT_EQ(list["b"]->Index, 2);
  list.SetSelection(4);
  EXPECT_EQ(list.SelectedIndex, -1);
  EXPECT_FALSE(list.SelectedItem());
  list.SetSelection(0);
  EXPECT_TRUE(list.SelectedItem()->IsAllSelection());
}

}  // namespace
}  // namespace qorv
