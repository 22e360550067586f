#pragma once

#include <memory>

#include "platform/object/Callback.h"
#include "platform/object/Ref.h"

class Character;
class Tile;

/// A piece of work that one waiter does over many frames. Always held by a shared pointer: the finish callback makes
/// the waiter drop the job, so whoever calls into one keeps a copy for that time.
class JobBase : public std::enable_shared_from_this<JobBase> {
public:
    /// All three are 0, so the status never holds a job up: a job ends because its waiter drops it.
    enum class eStatus { WAITING = 0, RUNNING = 0, DONE = 0 };

    virtual ~JobBase() = default;

    /// By priority: -1, 0 or 1.
    virtual int CompareTo(const JobBase& other) const;
    virtual void OnStart(Character& character, Callback<> onStart, Callback<> onFinish) = 0;
    virtual void OnUpdate() = 0;
    virtual void OnFinish();

    /// Of a job at a table.
    Ref<Tile> _pTile() const { return _tile; }

protected:
    explicit JobBase(Ref<Tile> tile = {}) : _tile(tile) {}

    /// The first step of every OnStart.
    void Initialise(Character& character, Callback<> onStart, Callback<> onFinish);
    /// Whether there is still somebody to do the work.
    bool IsUnderWay() const { return _status == eStatus::WAITING && _character; }
    void WalkToTable(const Tile& tile) const;
    void FaceTable(const Tile& tile, float rotationSpeed) const;

    Ref<Character> _character;
    Ref<Tile> _tile;
    int _priority = 0;

private:
    eStatus _status = eStatus::WAITING;
    Callback<> _OnStart;
    Callback<> _OnFinish;
};
