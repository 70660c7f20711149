// A handle that knows when its object is gone. The object derives from Tracked; it is owned elsewhere.
#pragma once

#include <concepts>
#include <memory>

class Tracked
{
public:
    Tracked() = default;
    Tracked(const Tracked&) = delete; // a copy is another object, with handles of its own
    Tracked& operator=(const Tracked&) = delete;

protected:
    ~Tracked() { forgetMe(); }
    // From here on every handle is empty: called early by objects that end before they are freed.
    void forgetMe()
    {
        if (mark_)
            *mark_ = false;
        mark_.reset();
    }

private:
    template<class T>
    friend class Weak;
    std::shared_ptr<bool> mark() const
    {
        if (!mark_)
            mark_ = std::make_shared<bool>(true);
        return mark_;
    }
    mutable std::shared_ptr<bool> mark_; // made when the first handle asks
};

template<class T>
class Weak
{
public:
    Weak() = default;
    Weak(T* object) : object_(object), alive_(object ? static_cast<const Tracked*>(object)->mark() : nullptr)
    {}
    template<class Derived>
    requires std::derived_from<Derived, T> Weak(const Weak<Derived>& other) : Weak(other.get()) {}

    [[nodiscard]] T* get() const { return alive_ && *alive_ ? object_ : nullptr; }
    [[nodiscard]] T* operator->() const { return get(); }
    [[nodiscard]] T& operator*() const { return *get(); }
    [[nodiscard]] explicit operator bool() const { return get() != nullptr; }

private:
    T* object_ = nullptr;
    std::shared_ptr<bool> alive_;
};
