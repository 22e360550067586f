#include "platform/io/FileWriter.h"

bool FileWriter::Create(const Files::Path& file) {
    Close();
    Files::MakeFolder(file.parent_path());
    _stream.open(file, std::ios::binary | std::ios::trunc);
    return IsOpen();
}

void FileWriter::Append(std::string_view bytes) {
    if (IsOpen()) _stream.write(bytes.data(), static_cast<std::streamsize>(bytes.size()));
}

void FileWriter::Flush() {
    if (IsOpen()) _stream.flush();
}

void FileWriter::Close() {
    if (IsOpen()) _stream.close();
}
