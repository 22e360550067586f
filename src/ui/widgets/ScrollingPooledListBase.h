#pragma once

class SceneObject;

namespace TovixEngine {

/// A list of any length, of which only the elements in and near the view exist.
class ScrollingPooledListBase {  // TODO: the list itself.
public:
    /// Fills the elements as they come into view.
    class IOwner {
    public:
        virtual ~IOwner() = default;
        virtual void InitialiseElementUI(SceneObject& element, int index) = 0;
        virtual void UninitialiseElementUI(SceneObject& element, int index) = 0;
    };
};

}  // namespace TovixEngine
