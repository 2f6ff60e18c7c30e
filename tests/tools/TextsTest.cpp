/*
 * Joins tables into one sorted by key, fills a missing translation with the English text, and adds
 * a longer TEST language that leaves placeholders alone.
 */
#include <gtest/gtest.h>

#include "texts/TextTable.h"

TEST(TextTable, JoinsTablesAndAddsALongerLanguage) {
    TextTable table;
    table.Add("b.csv", "KEY,ENGLISH,GERMAN\nYES,\"Yes, <b>sir</b>\",Ja\n");
    table.Add("a.csv", "KEY,ENGLISH\n\nNAME,[$PIGLET]\n");
    EXPECT_EQ(table.ToText(),
              "KEY,ENGLISH,GERMAN,TEST\n"
              "NAME,\"[$PIGLET]\",\"[$PIGLET]\",\"[$PIGLET]\"\n"
              "YES,\"Yes, <b>sir</b>\",\"Ja\",\"Yes, <b>sir</b> oh\"\n");

    // YES is already there, and the comma below makes one column too many.
    EXPECT_THROW(table.Add("c.csv", "KEY,ENGLISH\nYES,Again\n"), std::runtime_error);
    EXPECT_THROW(table.Add("d.csv", "KEY,ENGLISH\nNO,A comma, unprotected\n"), std::runtime_error);
}
