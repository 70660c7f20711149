// A record to which features add without editing it: each part is found by its type, made when first asked
// for, and ended in the reverse order.
#pragma once

#include <memory>
#include <utility>
#include <vector>

class Parts
{
public:
    Parts() = default;
    Parts(Parts&&) = default;
    Parts& operator=(Parts&& other) noexcept
    {
        clear();
        parts_ = std::exchange(other.parts_, {});
        return *this;
    }
    ~Parts() { clear(); }

    template<class Part>
    [[nodiscard]] Part& get()
    {
        return const_cast<Part&>(std::as_const(*this).template get<Part>());
    }
    // One that nobody has filled yet is made empty.
    template<class Part>
    [[nodiscard]] const Part& get() const
    {
        for (const auto& [key, part] : parts_)
            if (key == &KEY<Part>)
                return *static_cast<Part*>(part.get());
        auto made = std::make_shared<Part>();
        parts_.emplace_back(&KEY<Part>, made);
        return *made;
    }
    void clear()
    {
        while (!parts_.empty()) {
            const auto last = std::move(parts_.back());
            parts_.pop_back();
        }
    }

private:
    template<class Part>
    static inline const char KEY = 0;

    mutable std::vector<std::pair<const void*, std::shared_ptr<void>>> parts_;
};
