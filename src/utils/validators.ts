/*
 * Tells whether a form value is well formed, with the validator library or a pattern; nothing here
 * throws or changes the value.
 */
import isEmail from 'validator/es/lib/isEmail'
import isIdentityCard from 'validator/es/lib/isIdentityCard'
import isLuhnNumber from 'validator/es/lib/isLuhnNumber'
import isMobilePhone from 'validator/es/lib/isMobilePhone'
import isStrongPassword from 'validator/es/lib/isStrongPassword'

type Value = string | number | null | undefined
/**
 * The library's checks throw a TypeError on anything but a string, so numbers become text and
 * missing values become empty text, which then fails the check.
 */
const text = (value: Value) => String(value ?? '')

export const phone = (value: Value) => isMobilePhone(text(value), 'zh-CN')
export const IdCard = (value: Value) => isIdentityCard(text(value), 'zh-CN')
export const email = (value: Value) => isEmail(text(value))
export const strongPassword = (value: Value) => isStrongPassword(text(value))
/** 6 to 12 letters and digits, at least one of each. */
export const newPass = (value: Value) => /^(?=.*[A-Za-z])(?=.*\d)[A-Za-z\d]{6,12}$/.test(text(value))
/**
 * Give long card numbers as strings: a number above 2 ** 53 may have lost its last digits before
 * it gets here.
 */
export const bankNo = (value: Value) => /^(\d{16}|\d{19})$/.test(text(value)) && isLuhnNumber(text(value))
