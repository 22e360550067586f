#pragma once

#include <functional>
#include <string>
#include <utility>
#include <vector>

#include "core/jobs/Identity.h"
#include "platform/base/Enum.h"

/// Turns the wishes of many into one on/off state. The highest priority wins; when those at the top disagree, the
/// default state does. The state is set only when it differs from the one in force.
///
/// A request stays in force until it is withdrawn, even when its source has gone.
class BooleanStateRequests {
public:
    /// What makes two requests the same one.
    MEMBER_ENUM(ERequestField, NULL_ = 0, SOURCE = 1, PRIORITY = 2, STATE = 4, DEFAULT_ID_FIELDS = 1)
    using DSetState = std::function<void(bool state)>;
    using DGetState = std::function<bool()>;

    static constexpr int DEFAULT_PRIORITY = 0;

    /// A source for whoever has no object of its own.
    class Context : public Referable {
    public:
        explicit Context(std::string name = "Anon") : _name(std::move(name)) {}
        const std::string& ToString() const { return _name; }

    private:
        std::string _name;
    };

    BooleanStateRequests(DSetState setState, DGetState getState, bool defaultState, ERequestField requestIdFields);
    virtual ~BooleanStateRequests() = default;

    /// Files the request, or changes the one that the source has already, or withdraws it.
    void RequestState(bool wantRequest, const Identity& source, int priority, bool wantState);
    void SetDefaultState(bool defaultState);
    void Clear();
    /// In the order in which they were filed. The action may withdraw requests.
    void ForEachStateRequest(const std::function<void(const Identity& source, int priority, bool state)>& action) const;

protected:
    /// The state when requests of the highest priority disagree.
    virtual bool ResolveConflict(int priority);

private:
    struct Request {
        Identity _source;
        int _priority;
        bool _state;
        bool operator==(const Request&) const = default;
    };

    std::vector<Request>::iterator FindRequest(const Request& wanted);
    void AddRequest(const Request& wanted);
    void RemoveRequest(const Request& unwanted);
    bool FoldRequests();
    void Refresh();

    DSetState _setState;
    DGetState _getState;
    bool _defaultState;
    ERequestField _requestIdFields;
    std::vector<Request> _requests;
};
