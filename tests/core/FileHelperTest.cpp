/*
 * Tries the file helpers on real files in a temporary folder that each test gets for itself.
 * Make() builds the starting tree, a helper changes it, and Read() shows the result, often with
 * several files joined into one string so that a single comparison covers the whole tree. Much of
 * it concerns refusals: what a helper must leave untouched when it returns false, logs or throws.
 */
#include <gmock/gmock.h>

#include "core/helpers/FileHelper.h"
#include "platform/base/Log.h"
#include "platform/io/Files.h"

using testing::ElementsAre;

namespace {

class FileHelperTest : public testing::Test {
protected:
    // mkdtemp writes the unique ending over the X's in the string it is given, so the name must be
    // a modifiable copy.
    FileHelperTest() {
        std::string name = (std::filesystem::temp_directory_path() / "file-helper-XXXXXX").string();
        _folder = mkdtemp(name.data());
    }
    ~FileHelperTest() override { std::filesystem::remove_all(_folder); }

    // Relies on the tested helper to create missing parent folders, so a fault there shows up in
    // nearly all tests of this fixture.
    void Make(const std::string& name, const std::string& text = "") {
        FileHelper::WriteTextFile(_folder / name, text);
    }
    // A file that cannot be read gives the word "missing", so absence can be part of an expected
    // text.
    std::string Read(const std::string& name) const { return Files::Read(_folder / name).value_or("missing"); }

    std::filesystem::path _folder;
};

TEST_F(FileHelperTest, WritesAndWarns) {
    LogCapture log;
    Make("a/b/c.txt", "old and long");
    // The second text is shorter than the first, so a file that is overwritten but not cut off
    // would show leftovers.
    Make("a/b/c.txt", "new");
    EXPECT_EQ(Read("a/b/c.txt"), "new");
    EXPECT_EQ(log.Problems(), "");
    // Here a file stands where a folder is needed. Creating the folder and writing the file both
    // fail, each with its own warning and without an exception.
    Make("a/b/c.txt/d.txt");
    EXPECT_EQ(log.Count(Log::Level::WARNING, "Failed to create directory: " + (_folder / "a/b/c.txt").string()), 1);
    EXPECT_EQ(log.Count(Log::Level::WARNING, "Failed to write file:" + (_folder / "a/b/c.txt/d.txt").string()), 1);
}

TEST_F(FileHelperTest, VisitsFilesAndFolders) {
    Make("1.txt");
    Make("2.png");
    Make("sub/3.txt");
    std::string seen;
    const auto see = [&](const FileHelper::Entry& entry) { seen += entry.path().filename().string() + " "; };
    // The expected text wants 1.txt before 2.png, an order that the standard's directory iteration
    // does not promise. The file in "sub" must not appear, because only the folder itself is
    // visited.
    FileHelper::ForEachFileInDirectory(_folder, see);
    FileHelper::ForEachFileInDirectory(_folder, see,
                                       [](const auto& entry) { return entry.path().extension() == ".txt"; });
    FileHelper::ForEachSubDirectory(_folder, see);
    // A folder that does not exist counts as empty and adds nothing.
    FileHelper::ForEachFileInDirectory(_folder / "nowhere", see);
    EXPECT_EQ(seen, "1.txt 2.png 1.txt sub ");
}

TEST_F(FileHelperTest, WalksLines) {
    // Mixes all three kinds of line end and an empty line; the result is written with plain line
    // feeds and one after the last line.
    Make("in", "one\r\ntwo\rthree\n\nfive");
    std::string seen;
    FileHelper::ForEachLine(
        _folder / "in",
        [&](std::vector<std::string>& lines, int index) {
            // The callback may change the lines and returns how many to skip after the current
            // one. From index 0 the walk goes to 2, "three", where a line is inserted behind it;
            // from there it goes to 4, which is now the empty line, and then past the end.
            seen += lines[index] + ",";
            if (lines[index] != "three") return 1;
            lines.insert(lines.begin() + index + 1, "inserted");
            return 1;
        },
        _folder / "out/file");
    EXPECT_EQ(seen, "one,three,,");
    EXPECT_EQ(Read("out/file"), "one\ntwo\nthree\ninserted\n\nfive\n");

    LogCapture log;
    // Unlike the visiting functions, this one logs and throws when its input is not there.
    EXPECT_THROW(FileHelper::ForEachLine(_folder / "none", {}), std::runtime_error);
    EXPECT_EQ(log.Count(Log::Level::ERROR, "Failed to read file: " + (_folder / "none").string()), 1);
}

TEST_F(FileHelperTest, DeletesOnlyWhatItIsAskedTo) {
    Make("folder/file");
    std::filesystem::create_directory(_folder / "empty");
    // A folder is not accepted as a file, even when it is empty.
    EXPECT_FALSE(FileHelper::SafeDeleteFile(_folder / "empty"));
    // A file that is already gone counts as deleted, but not when its folder is missing too, and a
    // missing folder does not count as deleted either.
    EXPECT_TRUE(FileHelper::SafeDeleteFile(_folder / "missing"));
    EXPECT_FALSE(FileHelper::SafeDeleteFile(_folder / "missing/file"));
    // The flag allows deleting a folder together with its contents. Without it the same call
    // succeeds only once the file inside is gone, as the last line shows.
    EXPECT_FALSE(FileHelper::SafeDeleteDirectory(_folder / "folder", false));
    EXPECT_FALSE(FileHelper::SafeDeleteDirectory(_folder / "missing", true));
    EXPECT_TRUE(FileHelper::SafeDeleteFile(_folder / "folder/file"));
    EXPECT_TRUE(FileHelper::SafeDeleteDirectory(_folder / "folder", false));
}

TEST_F(FileHelperTest, CopiesAndMovesWithoutReplacingFiles) {
    Make("a", "A");
    Make("b", "B");
    // An existing target is refused, and both files keep their contents.
    EXPECT_FALSE(FileHelper::SafeCopyFile(_folder / "a", _folder / "b"));
    EXPECT_FALSE(FileHelper::SafeMoveFile(_folder / "a", _folder / "b"));
    EXPECT_EQ(Read("a") + Read("b"), "AB");
    // Missing folders on the way to the target are created, for copying as well as for moving.
    EXPECT_TRUE(FileHelper::SafeCopyFile(_folder / "a", _folder / "new/c"));
    EXPECT_TRUE(FileHelper::SafeMoveFile(_folder / "a", _folder / "newer/d"));
    EXPECT_EQ(Read("new/c") + Read("newer/d") + Read("a"), "AAmissing");
}

TEST_F(FileHelperTest, AMovedFolderReplacesTheOldOneOrNothing) {
    Make("from/new", "new");
    Make("to/old", "old");
    // Each of these would delete the target before finding out that nothing can take its place.
    EXPECT_FALSE(FileHelper::SafeMoveDirectory(_folder / "missing", _folder / "to"));
    EXPECT_FALSE(FileHelper::SafeMoveDirectory(_folder / "to", _folder / "to"));
    EXPECT_FALSE(FileHelper::SafeMoveDirectory(_folder / "to", _folder / "to/inner"));
    EXPECT_FALSE(FileHelper::SafeMoveDirectory(_folder / "to", _folder / "from/.."));
    EXPECT_EQ(Read("to/old"), "old");

    EXPECT_TRUE(FileHelper::SafeMoveDirectory(_folder / "from", _folder / "to"));
    // The old folder is replaced as a whole, not merged: its file is gone.
    EXPECT_EQ(Read("to/new") + Read("to/old") + Read("from/new"), "newmissingmissing");
    // Only "to" is left, so no temporary or set-aside folder remains beside it.
    EXPECT_EQ(std::distance(std::filesystem::directory_iterator(_folder), {}), 1);
}

TEST_F(FileHelperTest, MovesContents) {
    Make("from/file", "1");
    Make("from/kept", "2");
    Make("from/sub/file", "3");
    Make("to/kept", "4");
    Make("to/sub/old", "5");
    // Files and folders are treated differently. The file "kept" exists on both sides, so each
    // stays where it is, while the folder "sub" replaces the one in the target along with its old
    // file.
    FileHelper::SafeMoveDirectoryContents(_folder / "from", _folder / "to");
    EXPECT_EQ(Read("to/file") + Read("from/kept") + Read("to/kept") + Read("to/sub/file") + Read("to/sub/old"),
              "1243missing");
}

TEST_F(FileHelperTest, CopiesFoldersThroughAFilter) {
    Make("from/a.txt", "a");
    Make("from/skipped", "s");
    Make("from/sub/a.txt", "b");
    Make("to/b.txt", "old");
    // The filter can rename an entry through its reference and leaves it out by returning false.
    // Renaming works in subfolders too, and here, unlike in SafeCopyFile, an existing target file
    // is overwritten.
    FileHelper::DirectoryCopy(_folder / "from", _folder / "to", true, [](std::string& name) {
        if (name == "a.txt") name = "b.txt";
        return name != "skipped";
    });
    EXPECT_EQ(Read("to/b.txt") + Read("to/sub/b.txt") + Read("to/a.txt") + Read("to/skipped"), "abmissingmissing");
    // Copying a folder into itself would keep finding its own copy, so it is refused.
    EXPECT_THROW(FileHelper::DirectoryCopy(_folder / "from", _folder / "from/copy"), std::invalid_argument);
}

TEST_F(FileHelperTest, Names) {
    // An absolute part discards what came before it, and an empty part adds nothing.
    EXPECT_EQ(FileHelper::CombinePaths({"a", "/b", "", "c"}), "/b/c");
    EXPECT_EQ(FileHelper::CombinePaths({}), "");
    EXPECT_EQ(FileHelper::AddLocalFileUrlScheme("/data/x.bin"), "file:///data/x.bin");
    // The scheme is followed by exactly three slashes, whether or not the path brings the first
    // one itself.
    EXPECT_EQ(FileHelper::AddLocalFileUrlScheme("C:/x"), "file:///C:/x");
    EXPECT_EQ(FileHelper::AddLocalFileUrlScheme(""), "file:///");
}

}  // namespace
