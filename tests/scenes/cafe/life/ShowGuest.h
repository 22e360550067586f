#pragma once

#include <optional>

#include "ShowPerson.h"
#include "platform/world/FigureRenderer.h"

/// Comes down the street, queues, sits, eats, pays and leaves; then somebody else comes in his stead. When the queue is
/// full he passes by.
class ShowGuest final : public ShowPerson {
public:
    /// Sits there from the beginning; without a seat he is somewhere in the street.
    void Begin(int number, int seat);

    /// The host calls him to a seat.
    void CallTo(int seat) { _seat = seat; }
    /// Stands in the queue and looks out for a seat.
    bool IsWaitingForSeat() const { return _isWaiting && _seat < 0; }
    /// When he sat down to wait for his food; none when he does not.
    std::optional<double> WaitsSince() const { return _waitsSince; }
    void Serve();
    int Meals() const { return _meals; }

private:
    Routine Live();
    Routine Queue();
    Routine Dine(float seconds);
    void Dress(int look);

    Ref<FigureRenderer> _skin;
    Ref<ModelRenderer> _dish;
    Ref<SceneObject> _bite;
    Ref<SceneObject> _coin;

    int _look = 0;
    int _seat = -1;
    bool _isWaiting = false;
    std::optional<double> _waitsSince;
    int _meals = 0;

    FIELDS(ShowPerson, _skin, _dish, _bite, _coin)
};
