// The four resources, with all that goes by them. Whoever treats them alike walks this table:
//
//     for (const Resource& resource : RESOURCES)
//         form.setText(resource.key, stock.*resource.amount);
#pragma once

#include "data/config/items.hpp"
#include "data/stock.hpp"
#include "data/texts.hpp"
#include "net/message.hpp"

#include <array>

struct Resource
{
    std::string_view key; // in messages, tables and saves
    std::int64_t Stock::*amount;
    ItemId item;           // in rewards and prices
    MsgCode update;        // tells how much a lord has
    std::string_view name; // a text's key
    std::string_view picture;
    std::string_view shortage; // a text's key: the question that leads to more
    std::string_view refusal;  // what the server says of too little
};

extern const std::array<Resource, 4> RESOURCES;

// By any column: findResource(&Resource::item, id). nullptr if none has that value.
template<class Column>
[[nodiscard]] const Resource* findResource(Column Resource::*column,
                                           const std::type_identity_t<Column>& value)
{
    for (const Resource& resource : RESOURCES)
        if (resource.*column == value)
            return &resource;
    return nullptr;
}

// The first of which `owned` holds less than `price`; nullptr if it is enough.
[[nodiscard]] inline const Resource* firstLacking(const Stock& owned, const Stock& price)
{
    for (const Resource& resource : RESOURCES)
        if (owned.*resource.amount < price.*resource.amount)
            return &resource;
    return nullptr;
}
