#pragma once

#include <filesystem>
#include <memory>
#include <string>
#include <unordered_set>
#include <vector>

#include "platform/io/Json.h"
#include "platform/object/DataAsset.h"
#include "platform/object/SceneObject.h"
#include "platform/object/ValueType.h"

/// Turns files written by hand into objects. A mistake is one error line that names file and object; the rest is read.
/// What a file looks like is told in platform/object/README.md.
///
/// A scene can be read in pieces, over several frames.
class SceneReader final : private FieldReader {
public:
    explicit SceneReader(std::filesystem::path file);

    /// False when the file cannot be read at all; an error line says why.
    bool Open();
    /// Reads the next object. False when all are there.
    bool ReadNext();
    /// 0 to 1.
    float Progress() const;
    /// So far, with those inside templates.
    int ObjectsMade() const { return _objectsMade; }
    /// Sets the references between the objects, and hands the roots over. Once, at the end.
    std::vector<std::unique_ptr<SceneObject>> Finish();

    static std::unique_ptr<SceneObject> ReadTemplate(const std::filesystem::path& file);
    /// Reads the file as an asset, all but its references: those are set by FinishAsset. None when it is no asset.
    std::unique_ptr<DataAsset> ReadAsset();
    void FinishAsset(DataAsset& asset);

private:
    struct Pending {
        Json json;
        SceneObject* parent;
    };
    struct PendingReference {
        WantedReference wanted;
        SceneObject* object;
        std::string about;
    };
    struct PendingHandler {
        std::string text;
        BoundHandler* bound;
        SceneObject* object;
        std::string about;
    };

    void Want(WantedReference reference) override;
    void Want(std::string handler, BoundHandler& bound) override;
    void Problem(std::string_view text) override;

    bool Parse();
    void ReadObject(const Pending& pending);
    void Apply(const Json& json, SceneObject& object);
    void ApplyPlace(const Json& json, SceneObject& object);
    template <class T>
    T Setting(const Json::Member& member, T otherwise);
    void ApplyComponent(std::string_view key, const Json& json, SceneObject& object);
    void ReadFields(const Json& json, const ClassInfo& info, Referable& holder);
    void Resolve();
    bool Resolve(const PendingReference& reference) const;
    bool Resolve(const PendingHandler& handler) const;
    Ref<SceneObject> Find(std::string_view path, SceneObject* from) const;

    std::filesystem::path _file;
    Json _json;
    std::vector<Pending> _pending;
    std::vector<std::unique_ptr<SceneObject>> _roots;
    std::vector<PendingReference> _references;
    std::vector<PendingHandler> _handlers;
    // What waits for its references must not be read, and so moved, again.
    std::unordered_set<const Component*> _read;
    bool _isScene = false;
    int _total = 0;
    int _done = 0;
    int _objectsMade = 0;

    // What is being read, for messages.
    SceneObject* _object = nullptr;
    std::string _about;
};
