#include "toolbox/reflection/Reflection.h"

#include <gmock/gmock.h>

#include <sstream>

#include "platform/base/Log.h"
#include "platform/frame/App.h"
#include "platform/object/Registration.h"
#include "toolbox/reflection/DataPathExtensions.h"
#include "toolbox/reflection/StringSetAttribute.h"
#include "toolbox/xml/XmlUtils.h"

using testing::ElementsAre;
using TovixEngine::DataPath;
namespace Paths = TovixEngine::DataPathExtensions;
namespace Xml = TovixEngine::XmlUtils;

namespace {
struct Course {
    std::string name;
    std::vector<Course> sides;
    RECORD(name, sides)
};

class Menu : public Component {
public:
    int count = 1;
    float x = 0;
    FIELDS(Component, count, x)
};

class LunchMenu : public Menu {
public:
    int count = 2;
    std::array<int, 3> prices{};
    std::vector<int> portions;
    std::vector<bool> areSoldOut;
    std::vector<Course> courses{{"soup"}, {"pie", {{"peas"}, {"chips"}}}};
    Ref<Menu> next;
    int changes = 0;

    int _pGuests() const { return _guests; }
    void _pGuests(int guests) { _guests = std::min(guests, 10); }
    std::vector<int> _pPortions() const { return portions; }
    void _pPortions(const std::vector<int>& value) { portions = value; }
    int _pCourseCount() const { return static_cast<int>(courses.size()); }
    static std::vector<std::string> GetDays() { return {"Monday", "Friday"}; }
    void OnFieldsChanged() override { ++changes; }

    FIELDS(Menu, count, prices, portions, areSoldOut, courses, next)
    int _guests = 0;
};

REGISTER(Menu)
REGISTER(LunchMenu)
PROPERTY(LunchMenu, _pGuests)
PROPERTY(LunchMenu, _pPortions)
PROPERTY(LunchMenu, _pCourseCount)
STRING_SET(LunchMenu, GetDays)

class ReflectionTest : public testing::Test {
protected:
    template <class T>
    static ReflectedType Type() {
        return ReflectedType::Of<T>();
    }
    void Set(std::string_view name, const ReflectedValue& value) {
        Extensions::SetFieldOrProperty(menu, name, value, true);
    }
    std::string TextAt(std::string_view path) { return Paths::GetValue(DataPath(path), menu).ToString(); }

    LogCapture log;
    App app;
    LunchMenu& menu = SceneObject::Make("Lunch").Add<LunchMenu>();
};

TEST_F(ReflectionTest, MembersAreFoundFromTheBaseDown) {
    Set("count", 7);
    EXPECT_EQ(menu.Menu::count, 7);
    EXPECT_EQ(menu.count, 2);
    EXPECT_EQ(menu.changes, 1);
    Set("_pGuests", 25);
    EXPECT_EQ(*Extensions::GetFieldOrProperty(menu, "_pGuests").As<int>(), 10);

    EXPECT_FALSE(Extensions::HasFieldOrProperty(menu, "x", Type<int>()));
    EXPECT_TRUE(Extensions::HasFieldOrProperty(menu, "x", Type<float>()));
    EXPECT_TRUE(Extensions::HasFieldOrProperty(menu, "_pGuests", Type<int>()));
    EXPECT_FALSE(Extensions::HasFieldOrProperty(Type<Menu>(), "_pGuests"));
    EXPECT_FALSE(Extensions::HasFieldOrProperty(menu, "Count"));

    EXPECT_TRUE(Extensions::Is(Type<LunchMenu>(), Type<Component>()));
    EXPECT_FALSE(Extensions::Is(Type<Menu>(), Type<Menu>()));
    EXPECT_FALSE(Extensions::Is(Type<Menu>(), Type<LunchMenu>()));
    EXPECT_TRUE(Extensions::Is(Type<int>(), {}));
    EXPECT_EQ(log.Problems(), "");
}

TEST_F(ReflectionTest, ArraysAndListsFillEachOther) {
    Set("prices", std::vector{4, 5, 6});
    Set("portions", menu.prices);
    Set("portions", menu.portions);
    EXPECT_THAT(menu.portions, ElementsAre(4, 5, 6));
    Set("_pPortions", std::array{1, 2});
    EXPECT_THAT(menu.portions, ElementsAre(1, 2));
    Set("areSoldOut", std::array{true, true});
    Extensions::SetArrayOrListElement(menu.areSoldOut, 0, false);
    EXPECT_THAT(menu.areSoldOut, ElementsAre(false, true));
    Set("courses", menu.courses[1].sides);
    EXPECT_EQ(TextAt("courses[1].name"), "chips") << "a list out of its own inside";

    int calls = 0;
    Extensions::SetMember(
        Type<std::vector<int>>(), menu.portions, [&](auto&) { ++calls; }, menu.prices);
    EXPECT_EQ(calls, 0);
    EXPECT_EQ(Extensions::GetArrayOrListSize(menu.portions), 3);
    EXPECT_EQ(Extensions::GetArrayOrListSize(menu), 0);
    EXPECT_EQ(Extensions::GetArrayOrListElementType(Type<std::vector<std::string>>()), Type<std::string>());
    EXPECT_FALSE(Extensions::GetArrayOrListElementType(Type<Course>()));
    EXPECT_EQ(log.Problems(), "");
}

TEST_F(ReflectionTest, WhatDoesNotFitIsReportedAndNotWritten) {
    menu.portions = {9};
    const std::tuple<const char*, ReflectedValue, const char*> cases[] = {
        {"colour", 1, "Property \"colour\" not found on Lunch/LunchMenu!"},
        {"x", std::vector{1}, "Member is not array/list!, Field=x, Target=Lunch/LunchMenu"},
        {"x", "text", "does not fit"},
        {"portions", std::vector{1.5f}, "does not fit"},
        {"prices", std::vector{1, 2}, "does not fit"},
        {"next", menu.Object(), "does not fit"},
        {"_pCourseCount", 5, "does not fit"}};
    for (const auto& [name, value, message] : cases) {
        log.Clear();
        Extensions::SetFieldOrProperty(menu, name, value);
        EXPECT_EQ(log.Problems(), "");
        Set(name, value);
        EXPECT_THAT(log.Problems(), testing::HasSubstr(message)) << name;
    }
    EXPECT_EQ(menu.changes, 0);
    EXPECT_THAT(menu.portions, ElementsAre(9));
    EXPECT_FALSE(Extensions::GetFieldOrPropertyType(menu, "colour", true));
    EXPECT_EQ(log.Count(Log::Level::ERROR, "Property \"colour\" not found on type LunchMenu!"), 1);
}

TEST_F(ReflectionTest, AllowedTextsComeFromAMethodOfThatClass) {
    using TovixEngine::StringSetAttribute;
    EXPECT_THAT(StringSetAttribute(Type<LunchMenu>(), "GetDays")._pStringSet(), ElementsAre("Monday", "Friday"));
    EXPECT_THAT([] { StringSetAttribute(Type<Menu>(), "GetDays"); },
                testing::ThrowsMessage<std::invalid_argument>(
                    "[StringSetAttribute] Invalid getStringSetMethod 'GetDays' in type 'Menu'"));
}

TEST_F(ReflectionTest, PathsAreParsedAndCut) {
    const std::pair<DataPath, const char*> cases[] = {
        {DataPath("settings . levels[3] .name"), "settings.levels[3].name"},
        {DataPath("a.+3"), "a[3]"},
        {DataPath("a[b]"), "a.b"},
        {DataPath("a[9999999999]"), "a.9999999999"},
        {DataPath("a") + 2 + "x", "a[2].x"},
        {--DataPath("a.b[3]"), "a.b"},
        {--DataPath("a."), "a"},
        {--(--DataPath("a")), ""},
        {DataPath("a.b[3].c").Subpath(1), "b[3].c"},
        {DataPath("a.b[3].c").Subpath(1, 10), "b[3].c"},
        {DataPath("a.b[3].c").Subpath(2, 1), "[3]"}};
    for (const auto& [path, text] : cases) EXPECT_EQ(path._pFullPath(), text);
    EXPECT_THAT(DataPath("a[+3]")._pElements(), ElementsAre("a", "+3"));
    EXPECT_THAT(DataPath("a[+3]")._pIndices(), ElementsAre(std::nullopt, 3));
}

TEST_F(ReflectionTest, PathsLeadThroughListsRecordsAndReferences) {
    LunchMenu& other = SceneObject::Make("Other").Add<LunchMenu>();
    Paths::SetValue(DataPath("next"), menu, other);
    Paths::SetValue(DataPath("next.courses[1].sides[0].name"), menu, "beans");
    Paths::SetValue(DataPath("next.prices[2]"), menu, 8);
    EXPECT_EQ(other.courses[1].sides[0].name, "beans");
    EXPECT_EQ(TextAt("next.prices[2]"), "8");

    EXPECT_EQ(Paths::GetType(DataPath("courses[99].sides[0].name"), Type<LunchMenu>()), Type<std::string>());
    EXPECT_EQ(Paths::GetType(DataPath("next.x"), Type<LunchMenu>()), Type<float>());
    EXPECT_FALSE(Paths::GetType(DataPath("next.prices"), Type<LunchMenu>())) << "declared as the base";

    const ReflectedValue price = Paths::GetValue(DataPath("next.prices[2]"), menu);
    SceneObject::Destroy(other.Object());
    app.Frame(0.02);
    EXPECT_FALSE(price);
    menu.changes = 0;
    for (const char* nowhere : {"next.x", "dinner.x", "courses[2].name", "prices[-1]", "x[0]", "courses[0][0]", ""}) {
        EXPECT_EQ(TextAt(nowhere), "none") << nowhere;
        Paths::SetValue(DataPath(nowhere), menu, "text");
    }
    Paths::SetValue(DataPath(), menu, 1);
    EXPECT_EQ(menu.changes, 0);
    EXPECT_EQ(log.Problems(), "");
}

TEST(XmlTest, ElementsAreFoundByPathInAnyCase) {
    pugi::xml_document document;
    document.load_string("<root>text<first/><settings><audio/></settings></root>");
    const pugi::xml_node root = document.document_element();
    EXPECT_STREQ(Xml::FindXmlChild(root).name(), "first");
    for (const char* path : {"Settings/AUDIO", "settings\\audio"})
        EXPECT_STREQ(Xml::FindXmlElement(root, path).name(), "audio");
    for (const char* path : {"", "/settings", "settings//audio", "audio"})
        EXPECT_FALSE(Xml::FindXmlElement(root, path)) << path;

    EXPECT_FALSE(document.load_string("<<broken"));
    EXPECT_FALSE(Xml::FindXmlElement(document.document_element(), "settings"));
    EXPECT_THROW(Xml::SetXmlChild(document.document_element(), "settings"), std::runtime_error);
}

TEST(XmlTest, OnlyAddedChildrenTakeTheirParentsNamespace) {
    pugi::xml_document document;
    document.load_string("<m:root xmlns:m='menu' xmlns='other'><a/><a/></m:root>");
    const pugi::xml_node root = document.document_element();
    const auto mark = [](pugi::xml_node element) { element.text() = "!"; };
    Xml::SetXmlChild(root, "a", mark);
    Xml::SetXmlChild(root, "A", mark);
    Xml::AddXmlChild(root, "a", mark);
    Xml::RemoveXmlChild(root, [](pugi::xml_node element) { return !element.text(); });
    Xml::RemoveXmlChild(root, "missing");
    std::ostringstream text;
    for (const pugi::xml_node child : root) child.print(text, "", pugi::format_raw);
    EXPECT_EQ(text.str(), R"(<a>!</a><A xmlns="">!</A><a xmlns="menu">!</a>)");

    EXPECT_THAT([&] { Xml::AddXmlChild(root, [](pugi::xml_document&) { return pugi::xml_node(); }); },
                testing::ThrowsMessage<std::runtime_error>("Failed to create child element"));
    EXPECT_EQ(Extensions::PrintFormatXML("<a>&</a>"), "&lt;a&gt;&&lt;/a&gt;");
}
}  // namespace
